import { LocationStrategy } from '@angular/common';
import { DOCUMENT, Service, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { HistoryStep } from '../../core/session/guarded-history';
import { SessionHistory } from '../../core/session/session-history';
import { SharedService } from '../../core/state/shared-service';
import { OpenOverlays } from '../../core/ui/open-overlays';
import { UnsavedInput } from '../../core/ui/unsaved-input';

const openings = ['ActionSheet', 'Alert', 'Modal', 'Popover'].map(
  (kind) => `ion${kind}WillPresent`,
);

/** What Back does before it leaves the page, with the browser's button as with the phone's. */
@Service()
export class BackSteps {
  private readonly document = inject(DOCUMENT);
  private readonly history = inject(LocationStrategy) as SessionHistory;
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(OpenOverlays);
  private readonly shared = inject(SharedService);
  private readonly unsaved = inject(UnsavedInput);

  follow(): void {
    this.overlays.follow();
    this.unsaved.follow();
    this.history.hold = (step) => this.hold(step);
    for (const event of [...openings, 'ionWillOpen']) {
      this.document.addEventListener(event, () => this.history.makeBackHeard());
    }
    for (const event of ['click', 'input']) {
      this.document.addEventListener(event, () => {
        if (this.unsaved.mayHoldBack()) this.history.makeBackHeard();
      });
    }
  }

  /** Does the step within the page, if there is one. */
  stayOnPage(): boolean {
    const instead = this.insteadOfLeaving();
    instead?.();
    return instead !== undefined;
  }

  private hold(step: HistoryStep): (() => boolean | Promise<boolean>) | undefined {
    const instead =
      (step.by < 0 && !step.isOwn && this.insteadOfLeaving()) || this.questionBefore(step.url);
    // The page's arrow has set the direction for a navigation that does not come.
    if (instead) this.navigation.setDirection('auto' as 'root');
    return instead;
  }

  private insteadOfLeaving(): (() => false) | undefined {
    if (this.overlays.isAnyOpen()) {
      return () => {
        this.overlays.closeTop();
        return false;
      };
    }
    // A call lies over the page, which would change unseen and lose what was typed.
    return this.shared.videoCall() || this.unsaved.stepBack() ? () => false : undefined;
  }

  private questionBefore(url: string): (() => Promise<boolean>) | undefined {
    return this.unsaved.asksBefore(url) ? () => this.unsaved.mayLeave() : undefined;
  }
}
