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
  async ask(
    message: string,
    channels: readonly Channel[] = ['app', 'link'],
  ): Promise<Channel | undefined> {
    const text = (key: string) => this.common.getTranslateData(key);
    const names = {
      app: text('BUTTONS.IN_APP'),
      link: `${text('BUTTONS.APP_LESS')} ${text('BUTTONS.MAGIC_LINK')}`,
    };
    const ids = { app: 'in-app', link: 'app-less' };
    const kit = await this.common.preloadOverlays();
    let chosen: Channel | undefined;
    // Not `showAlert`, which takes a tap beside it for its first button.
    const alert = await kit.alert({
      message: text(message),
      htmlAttributes: { 'aria-label': text(message) },
      cssClass: 'common-alert send-form-via-modal',
      mode: 'md',
      buttons: channels.map((channel) => ({
        id: ids[channel],
        text: names[channel],
        cssClass: 'alert-ok full-width',
        handler: () => void (chosen = channel),
      })),
    });
    const closed = alert.onDidDismiss();
    await alert.present();
    await closed;
    return chosen;
  }
}
