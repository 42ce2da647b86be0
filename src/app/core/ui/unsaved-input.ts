import { Service, inject } from '@angular/core';
import { CanDeactivateFn, ChildrenOutletContexts } from '@angular/router';
import { CommonService } from './common-service';

/**
 * A page in which people fill in something. Its route needs `canDeactivate: [askBeforeLeaving]`; the
 * page then asks nothing by itself, and its own arrow is a plain step back.
 */
export interface PageWithInput {
  /** Whether leaving now would lose something that the user has put in. False once it is saved. */
  hasUnsavedInput(): boolean;
  /** The page's own question, where the usual one does not fit. True leaves. */
  askToLeave?(): Promise<boolean>;
  /** Whether the page at this address is a part of this one, from which the user comes back. */
  leadsOnTo?(url: string): boolean;
  /** Goes one step back within the page, and is false at its first step. */
  stepBack?(): boolean;
}

/** Keeps what the user has put in from being left behind unasked. */
@Service()
export class UnsavedInput {
  private readonly common = inject(CommonService);
  private readonly outlets = inject(ChildrenOutletContexts);

  /** Whether the user may be led off the page; asks first where that would lose something. */
  async mayLeave(page: Partial<PageWithInput> | null = this.currentPage()): Promise<boolean> {
    if (!page?.hasUnsavedInput?.()) return true;
    return page.askToLeave ? page.askToLeave() : this.askToDiscard();
  }

  private async askToDiscard(): Promise<boolean> {
    const answer = await this.common.showAlert({
      header: 'MESSAGES.ARE_YOU_SURE',
      message: 'MESSAGES.GOING_TO_DISCARD_CHANGES',
    });
    return answer === true;
  }

  private currentPage(): Partial<PageWithInput> | null {
    let outlet = this.outlets.getContext('primary');
    for (let inner = outlet; inner?.outlet?.isActivated;) {
      outlet = inner;
      inner = inner.children.getContext('primary');
    }
    return outlet?.outlet?.isActivated ? (outlet.outlet.component as Partial<PageWithInput>) : null;
  }
}

export const askBeforeLeaving: CanDeactivateFn<Partial<PageWithInput> | null> = (
  page,
  _route,
  _state,
  next,
) => page?.leadsOnTo?.(next.url) || inject(UnsavedInput).mayLeave(page);
