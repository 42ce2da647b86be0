import { Injectable, computed, inject, linkedSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { SharedService } from '../../core/state/shared-service';
import { Questions } from '../../core/ui/questions';
import { ReplyWindow } from './reply-window';

const { configFalse, configTrue } = AppConstants;

/** Outside working hours, some clinics ask patients whether their message is urgent. */
@Injectable()
export class Urgency {
  private readonly activity = inject(ActivityService);
  private readonly questions = inject(Questions);
  private readonly replyWindow = inject(ReplyWindow);

  /** Unset until the question is answered, and anew when the branch opens or closes. */
  private readonly answer = linkedSignal<boolean, number | undefined>({
    source: this.replyWindow.isWorkingHours,
    computation: () => undefined,
  });
  /** The last message that went out without an alert, by its sender's own id. */
  private unheard?: string;

  readonly isShowDoubleVerification = computed(
    () => this.replyWindow.state() === 'askUrgency' && this.answer() === undefined,
  );
  readonly isUrgencyAnswered = computed(() => this.answer() !== undefined);
  /** 1 when the patient has said that it can wait: staff then get an e-mail in place of a push. */
  readonly showDoubleVerificationStatus = computed(() => this.answer() ?? Number(configFalse));

  constructor() {
    inject(SharedService)
      .configValuesUpdated.pipe(takeUntilDestroyed())
      .subscribe(() => this.answer.set(undefined));
  }

  setDoubleVerificationStatus(status: typeof configFalse | typeof configTrue): void {
    this.answer.set(Number(status));
    this.activity.trackActivity({
      type: ActivityNames.doubleVerification,
      name: ActivityNames.messaging,
      des: ActivityNames.doubleVerificationDes,
    });
  }

  noteSent(uniqueId?: string): void {
    if (this.showDoubleVerificationStatus()) this.unheard = uniqueId;
  }

  takeUnheard(): string | undefined {
    const { unheard } = this;
    this.unheard = undefined;
    return unheard;
  }

  /** For a message that was begun before the branch closed. False when its writer goes on with it. */
  async askUrgency(): Promise<boolean> {
    const status = await this.questions.ask<typeof configFalse | typeof configTrue>({
      message: 'MESSAGES.DOUBLE_VERIFICATION',
      choices: [
        { text: 'BUTTONS.DOUBLE_VERIFICATION_NOT_URGENT', answer: configTrue },
        { text: 'BUTTONS.DOUBLE_VERIFICATION_URGENT', answer: configFalse },
      ],
    });
    if (status) this.setDoubleVerificationStatus(status);
    return !!status;
  }
}
