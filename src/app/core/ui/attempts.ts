import { DOCUMENT, Service, inject } from '@angular/core';
import { type Page, Pages } from '../helpers/pages';
import { SharedService } from '../state/shared-service';

/** Weak, since a page that is gone may hold on to what the last user saw. */
export interface Pressed {
  element: WeakRef<Element>;
  /** Where it lies in a modal: the button that opened that. */
  opener?: WeakRef<Element>;
}

/** What the user has tried: on which page, and with which button. */
export interface Attempt {
  page: Page;
  control?: Pressed;
  /** How many sessions had ended before. */
  session: number;
}

const controls = 'a, button, input, select, textarea, ion-button, ion-item, [role=button]';
/** They only ask or offer something: the button that opened them stands for what is tried. */
const passing = 'ion-alert, ion-action-sheet, ion-popover, app-common-message, ion-toast';

/** The button that was pressed, unless it lies in a question or a menu. */
export function controlOf({ target }: Event): Element | undefined {
  if (!(target instanceof Element) || target.closest(passing)) return undefined;
  return target.closest(controls) ?? target;
}

/** Knows what the user is trying, so that each failure can be told of it and go with it. */
@Service()
export class Attempts {
  private readonly pages = inject(Pages);
  private readonly shared = inject(SharedService);
  private control?: Pressed;
  private lastOnPage?: WeakRef<Element>;

  constructor() {
    const note = (event: Event) => {
      const control = controlOf(event);
      if (!control) return;
      const element = new WeakRef(control);
      if (!control.closest('ion-modal')) this.lastOnPage = element;
      this.control = { element, opener: this.lastOnPage };
    };
    inject(DOCUMENT).addEventListener('click', note, true);
  }

  /** To be asked before the first `await`. */
  current(): Attempt {
    const { endedSessions: session } = this.shared;
    return { page: this.pages.current, control: this.control, session };
  }

  /** Whoever tried it has signed out since, and the next user must not read of it. */
  isOver({ session }: Attempt): boolean {
    return session !== this.shared.endedSessions;
  }
}
