import { Service, inject } from '@angular/core';
import { PlatformInfo } from './platform-info';

type Orientation = 'portrait' | 'landscape-primary';

/** Turns the screen of the phone app. Browsers are left as their users hold them. */
@Service()
export class DeviceOrientation {
  private readonly platform = inject(PlatformInfo);

  /** In the phone app on a small screen; tablets have room either way. */
  readonly isPhone =
    this.platform.isNative && !this.platform.is('ipad') && !this.platform.is('tablet');

  lockDevice(orientation: Orientation): Promise<void> {
    return this.turn((screen) => screen.lock({ orientation }));
  }

  unlockDevice(): Promise<void> {
    return this.turn((screen) => screen.unlock());
  }

  /** Keeps a phone on its side while an editor that needs the width is open. */
  async inLandscape<T>(edit: () => Promise<T>): Promise<T> {
    if (!this.isPhone) return edit();
    await this.lockDevice('landscape-primary');
    try {
      return await edit();
    } finally {
      await this.unlockDevice();
      // An iPhone stays on its side until it is moved.
      if (this.platform.platformValue === 'ios') {
        await this.lockDevice('portrait');
        await this.unlockDevice();
      }
    }
  }

  private async turn(
    ask: (
      screen: typeof import('@capacitor/screen-orientation').ScreenOrientation,
    ) => Promise<void>,
  ): Promise<void> {
    if (!this.platform.isNative) return;
    const { ScreenOrientation } = await import('@capacitor/screen-orientation');
    // A split screen can't be turned, and every page still works upright.
    await ask(ScreenOrientation).catch(() => undefined);
  }
}
