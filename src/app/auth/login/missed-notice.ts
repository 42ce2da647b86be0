/*
 * Tells a user who is signed in again what the last session left undone: a draft's fate, unsent
 * messages and lost input, gathered into one alert. Nothing is shown when none applies.
 */
import { Service, inject } from '@angular/core';
import type { LogoutMessage } from '../../core/session/logout-message';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';

const aboutDraft: readonly string[] = [
  'MESSAGES.SAVE_AS_DRAFT_SESSION_TIMEOUT_SUCCESS',
  'MESSAGES.SAVE_AS_DRAFT_SESSION_TIMEOUT_FAILED',
];

/** What the end of the last session has cost, for whom a finger took past the login page. */
@Service()
export class MissedNotice {
  private readonly common = inject(CommonService);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  tell({ message, userId, unsent, hasLostInput }: LogoutMessage): void {
    const user = this.shared.userData();
    // Compared as text, so 7 and '7' are the same user. Anybody else who signs in on this device
    // hears nothing of it.
    if (!user || String(user.userId) !== String(userId)) return;
    const lines = [
      aboutDraft.includes(message) && this.texts.translate(message),
      unsent && this.texts.translate('MESSAGES.MESSAGES_NOT_SENT', { count: unsent }),
      hasLostInput && this.texts.translate('MESSAGES.INPUT_LOST'),
    ].filter(Boolean);
    // Two unsent messages and lost input give two lines with one break between; a count of 0 was
    // filtered out.
    if (lines.length > 0) void this.common.showWarningAlert({ message: lines.join('<br>') });
  }
}
