import { Service, inject } from '@angular/core';
import { VideoConstants } from '../../core/constants/video-constants';
import { CommonService } from '../../core/ui/common-service';

/** Asks somebody who is alone in a call whether to stay. */
@Service()
export class WaitingAlert {
  private readonly common = inject(CommonService);

  /** Never answers when it is closed. */
  async wantsToWait(title: string): Promise<boolean> {
    const answer = await this.common.showAlert({
      header: title,
      message: 'VIDEO_MESSAGES.CANCEL_MESSAGE',
      buttons: [
        { text: 'BUTTONS.WAIT', confirm: 'wait', role: 'ok', id: 'wait', class: 'wait-btn' },
        { text: 'BUTTONS.CANCEL', confirm: 'end', role: 'ok', id: 'cancel', class: 'cancel-btn' },
      ],
      cssClass: VideoConstants.videoClass.commonSweetAlert,
      alertId: VideoConstants.alertMsgId,
      backDrop: false,
    });
    return answer === 'wait';
  }

  close(): void {
    this.common.closeAlert(VideoConstants.alertMsgId);
  }
}
