import { Service, inject } from '@angular/core';
import type { SessionFeature } from '../areas/session-feature';
import { escapeHtml } from '../helpers/escape-html';
import { plainLines } from '../helpers/plain-text';
import { SharedService } from '../state/shared-service';
import { keptMessages } from '../storage/kept-drafts';
import { Questions } from '../ui/questions';
import { TextService } from '../ui/text-service';
import { InputInTabs } from './input-in-tabs';
import { UnsentMessages } from './unsent-messages';

/** Asks for what a sign-out takes along. It loads with the session, since it is needed offline too. */
@Service()
export class SignOutQuestion implements SessionFeature {
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly tabs = inject(InputInTabs);
  private readonly texts = inject(TextService);
  private readonly unsent = inject(UnsentMessages);

  sessionStarted(): void {
    this.unsent.otherTabs = this.tabs;
    this.tabs.open();
  }

  /** Once for everything, but for what the page in view asks about. */
  async mayLoseWords(): Promise<boolean> {
    const { unsent: count, hasLostInput } = this.unsent.losses({ page: null });
    const losses = [
      count > 0 && this.texts.translate('MESSAGES.LOGOUT_LOSES_MESSAGES', { count }),
      hasLostInput && this.texts.translate('MESSAGES.LOGOUT_LOSES_DRAFTS'),
      (await this.tabs.holdInput()) && this.texts.translate('MESSAGES.LOGOUT_LOSES_TABS'),
      // Last, since long ones have to be scrolled.
      ...this.begunMessages(),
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
  private begunMessages(): string[] {
    return keptMessages(this.shared.userData()?.userId)
      .map(plainLines)
      .map((text) => `<br><i>${escapeHtml(text).replaceAll('\n', '<br>')}</i>`);
  }
}
