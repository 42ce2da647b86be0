import { Service } from '@angular/core';
import { Subject } from 'rxjs';
import { AppConstants } from '../constants/app-constants';

/** Counts, delivery states and live events of the inbox, as far as every page needs them. */
@Service()
export class InboxService {
  /** True when a resend has finished, false when there was nothing to send. */
  readonly FailedMessageResendCompleted = new Subject<boolean>();

  getMessageFormCounts(_type: string = AppConstants.countTypes.all, _isPolling = false): void {}

  updateDeliveryMessages(): void {}

  resendAllFailedMessages(): void {}

  enableMessageSocket(): void {}

  enableFormPolling(): void {}

  enablePDGParticipantUpdateSocket(): void {}
}
