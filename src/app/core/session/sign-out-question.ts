import { Service, inject } from '@angular/core';
import type { SessionFeature } from '../areas/session-feature';
import { SharedService } from '../state/shared-service';
import { hasKeptDraft } from '../storage/kept-drafts';
import { Questions } from '../ui/questions';
import { TextService } from '../ui/text-service';
import { UnsavedInput } from '../ui/unsaved-input';
import { InputInTabs } from './input-in-tabs';
import { UnsentMessages } from './unsent-messages';

/** Asks for what a sign-out takes along. It loads with the session, since it is needed offline too. */
@Service()
export class SignOutQuestion implements SessionFeature {
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly tabs = inject(InputInTabs);
  private readonly texts = inject(TextService);
  private readonly unsaved = inject(UnsavedInput);
  private readonly unsent = inject(UnsentMessages);

  sessionStarted(): void {
    this.unsent.otherTabs = this.tabs;
    this.tabs.open();
  }

  /** Once for everything, but for what the page in view asks about. */
  async mayLoseWords(): Promise<boolean> {
    const count = this.unsent.outbox.count();
    const hasDraft = this.unsaved.holdsInput(null) || hasKeptDraft(this.shared.userData()?.userId);
    const losses = [
      count > 0 && this.texts.translate('MESSAGES.LOGOUT_LOSES_MESSAGES', { count }),
      hasDraft && this.texts.translate('MESSAGES.LOGOUT_LOSES_DRAFTS'),
      (await this.tabs.holdInput()) && this.texts.translate('MESSAGES.LOGOUT_LOSES_TABS'),
    ].filter(Boolean);
    if (losses.length === 0) return true;
    return this.questions.ask({
      message: losses.join('<br>'),
      deed: 'MENU.LOGOUT',
      refusal: 'LABELS.CONTINUE_SESSION',
      losesInput: true,
    });
  }
}
