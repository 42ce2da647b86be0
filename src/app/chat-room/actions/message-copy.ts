/*
 * Puts a message's markup on the device's clipboard as plain text, and shows a failure if that is
 * refused.
 */
import { Service, inject } from '@angular/core';
import { DeviceClipboard } from '../../core/device/device-clipboard';
import { Failures } from '../../core/ui/failures';
import { textFromHtml } from './menu-rules';

@Service()
export class MessageCopy {
  private readonly clipboard = inject(DeviceClipboard);
  private readonly failures = inject(Failures);

  async copyToClipBoard(markup: string): Promise<void> {
    // The conversion can leave a line break at the end, as after a closing div, so the text is
    // trimmed.
    await this.clipboard.copy(textFromHtml(markup).trim()).catch(() => this.failures.show());
  }
}
