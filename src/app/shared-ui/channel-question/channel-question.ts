import { Service, inject } from '@angular/core';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';

export type Channel = 'app' | 'link';

/** How something reaches the others. Forms and calls ask in one way, so that nobody has to read twice. */
@Service()
export class ChannelQuestion {
  private readonly questions = inject(Questions);
  private readonly texts = inject(TextService);

  /**
   * Nothing after a tap beside the question.
   * @param message a translation key
   * @param channels "link" alone for somebody without an account
   */
  ask(
    message: string,
    channels: readonly Channel[] = ['app', 'link'],
  ): Promise<Channel | undefined> {
    const text = (key: string) => this.texts.translate(key);
    const names = {
      app: text('BUTTONS.IN_APP'),
      link: `${text('BUTTONS.APP_LESS')} ${text('BUTTONS.MAGIC_LINK')}`,
    };
    const ids = { app: 'in-app', link: 'app-less' };
    return this.questions.ask({
      message,
      choices: channels.map((channel) => ({
        id: ids[channel],
        text: names[channel],
        cssClass: 'alert-ok full-width',
        answer: channel,
      })),
    });
  }
}
