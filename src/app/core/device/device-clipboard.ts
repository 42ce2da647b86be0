import { Service, inject } from '@angular/core';
import { PlatformInfo } from './platform-info';

/** The phone's clipboard, or the browser's. */
@Service()
export class DeviceClipboard {
  private readonly platform = inject(PlatformInfo);

  /** Throws when the device refuses. Browsers do so unless it is called within a tap. */
  async copy(text: string): Promise<void> {
    // Nothing may be awaited before this, or the tap would be over.
    if (!this.platform.isNative) return navigator.clipboard.writeText(text);
    const { Clipboard } = await import('@capacitor/clipboard');
    await Clipboard.write({ string: text });
  }
}
