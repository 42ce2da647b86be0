import { Service, inject } from '@angular/core';
import { phoneEvents } from './phone-events';
import { PlatformInfo } from './platform-info';

/** The phone app itself: what opens it, when it leaves and comes back, and how it ends. */
@Service()
export class AppDevice {
  private readonly platform = inject(PlatformInfo);

  /** Addresses that open the app: links, and the return from a sign-in elsewhere. */
  readonly urlOpened = phoneEvents<string>(this.platform, async (next) => {
    const { App } = await import('@capacitor/app');
    await App.addListener('appUrlOpen', ({ url }) => next(url));
  });

  readonly paused = phoneEvents<void>(this.platform, async (next) => {
    const { App } = await import('@capacitor/app');
    await App.addListener('pause', () => next());
  });

  readonly resumed = phoneEvents<void>(this.platform, async (next) => {
    const { App } = await import('@capacitor/app');
    await App.addListener('resume', () => next());
  });

  async exit(): Promise<void> {
    const { App } = await import('@capacitor/app');
    await App.exitApp();
  }

  /** Colours the status bar and shows the app in place of the splash screen. */
  async showScreen(statusBarColor: string): Promise<void> {
    const [{ StatusBar }, { SplashScreen }] = await Promise.all([
      import('@capacitor/status-bar'),
      import('@capacitor/splash-screen'),
    ]);
    // Not every phone lets an app colour its status bar; the splash screen must go all the same.
    await StatusBar.setBackgroundColor({ color: statusBarColor }).catch(() => undefined);
    await SplashScreen.hide();
  }
}
