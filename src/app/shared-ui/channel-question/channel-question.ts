import { Service, inject } from '@angular/core';
import { CommonService } from '../../core/ui/common-service';

export type Channel = 'app' | 'link';

/** How something reaches the others. Forms and calls ask in one way, so that nobody has to read twice. */
@Service()
export class ChannelQuestion {
  private readonly common = inject(CommonService);

  /**
   * Nothing after a tap beside the question.
   * @param message a translation key
   * @param channels "link" alone for somebody without an account
   */
  ask(
    message: string,
    channels: readonly Channel[] = ['app', 'link'],
  ): Promise<Channel | undefined> {
    const text = (key: string) => this.common.getTranslateData(key);
    const names = {
      app: text('BUTTONS.IN_APP'),
      link: `${text('BUTTONS.APP_LESS')} ${text('BUTTONS.MAGIC_LINK')}`,
    };
    const ids = { app: 'in-app', link: 'app-less' };
    return this.common.showAlert<Channel | undefined>({
      message,
      cssClass: 'common-alert send-form-via-modal',
      isChoice: true,
      buttons: channels.map((channel) => ({
        id: ids[channel],
        text: names[channel],
        class: 'alert-ok full-width',
        // A tap beside the question would take a button that cancels, as the first usually does.
        role: channel,
        confirm: channel,
      })),
    });
  }
}
