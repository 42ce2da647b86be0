import { Service, inject } from '@angular/core';
import { VideoConstants } from '../../core/constants/video-constants';
import { Questions } from '../../core/ui/questions';

/** Asks somebody who is alone in a call whether to stay. */
@Service()
export class WaitingAlert {
  private readonly questions = inject(Questions);

  /** Nothing when somebody has joined meanwhile, or the call is over. */
  ask(header: string): Promise<'wait' | 'end' | undefined> {
    return this.questions.ask({
      header,
      message: 'VIDEO_MESSAGES.CANCEL_MESSAGE',
      choices: [
        { text: 'BUTTONS.HANG_UP', answer: 'end', cssClass: 'alert-cancel' },
        { text: 'BUTTONS.WAIT', answer: 'wait' },
      ],
      cssClass: VideoConstants.videoClass.commonSweetAlert,
      id: VideoConstants.alertMsgId,
      mustBeAnswered: true,
      isUrgent: true,
    });
  }

  close(): void {
    this.questions.withdraw(VideoConstants.alertMsgId);
  }
}
