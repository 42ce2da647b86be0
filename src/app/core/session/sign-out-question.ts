import { Service, inject } from '@angular/core';
import type { SessionFeature } from '../areas/session-feature';
import { escapeHtml } from '../helpers/escape-html';
import { plainLines } from '../helpers/plain-text';
import { SharedService } from '../state/shared-service';
import { Questions } from '../ui/questions';
import { TextService } from '../ui/text-service';
import { draftTexts } from '../unsent/drafts';
import { SessionLosses } from '../unsent/session-losses';
import { UnsavedInputInTabs } from '../unsent/unsaved-input-in-tabs';

/** Asks for what a sign-out takes along. It loads with the session, since it is needed offline too. */
@Service()
export class SignOutQuestion implements SessionFeature {
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly tabs = inject(UnsavedInputInTabs);
  private readonly texts = inject(TextService);
  private readonly losses = inject(SessionLosses);

  sessionStarted(): void {
    this.losses.otherTabs = this.tabs;
    this.tabs.open();
  }

  /** Once for everything, but for what the page in view asks about. */
  async mayLoseWords(): Promise<boolean> {
    const { unsent: count, hasLostInput } = this.losses.inThisTab({ page: null });
    const losses = [
      count > 0 && this.texts.translate('MESSAGES.LOGOUT_LOSES_MESSAGES', { count }),
      hasLostInput && this.texts.translate('MESSAGES.LOGOUT_LOSES_DRAFTS'),
      (await this.tabs.holdInput()) && this.texts.translate('MESSAGES.LOGOUT_LOSES_TABS'),
      // Last, since long ones have to be scrolled.
      ...this.drafts(),
    ].filter(Boolean);
    if (losses.length === 0) return true;
    return this.questions.ask({
      message: losses.join('<br>'),
      deed: 'MENU.LOGOUT',
      refusal: 'LABELS.CONTINUE_SESSION',
      losesInput: true,
    });
  }

  /** Somebody who has been removed from the chat can read hers nowhere else. */
  private drafts(): string[] {
    return draftTexts(this.shared.userData()?.userId)
      .map(plainLines)
      .map((text) => `<br><i>${escapeHtml(text).replaceAll('\n', '<br>')}</i>`);
  }
}
