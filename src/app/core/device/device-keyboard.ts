/*
 * Passes on the keyboard plugin's `keyboardDidShow` events through `phoneEvents`, and imports the
 * plugin only inside the callback that adds the listener.
 */
import { Service, inject } from '@angular/core';
import { phoneEvents } from './phone-events';
import { PlatformInfo } from './platform-info';

/** The phone app's keyboard on the screen. */
@Service()
export class DeviceKeyboard {
  readonly keyboardDidShow$ = phoneEvents<void>(inject(PlatformInfo), async (next) => {
    const { Keyboard } = await import('@capacitor/keyboard');
    await Keyboard.addListener('keyboardDidShow', () => next());
  });
}
