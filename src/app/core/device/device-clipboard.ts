import { Service } from '@angular/core';

/** The phone's clipboard, or the browser's. */
@Service()
export class DeviceClipboard {
  /** Throws when the device refuses. */
  async copy(text: string): Promise<void> {
    const { Clipboard } = await import('@capacitor/clipboard');
    await Clipboard.write({ string: text });
  }
}
