import { Service, inject } from '@angular/core';
import { Observable, share } from 'rxjs';
import { PlatformInfo } from './platform-info';

const appPlugin = () => import('@capacitor/app').then((plugin) => plugin.App);

/** The phone app itself: what opens it, when it leaves and comes back, and how it ends. */
@Service()
export class AppDevice {
  private readonly platform = inject(PlatformInfo);

  /**
   * Addresses that open the app: links, and the return from a sign-in elsewhere. Shared, because
   * the phone hands the address that started the app to its first listener only.
   */
  readonly addressOpened = this.events<string>(async (next) => {
    await (await appPlugin()).addListener('appUrlOpen', ({ url }) => next(url));
  }).pipe(share());

  readonly paused = this.events<void>(async (next) => {
    await (await appPlugin()).addListener('pause', () => next());
  });

  readonly resumed = this.events<void>(async (next) => {
    await (await appPlugin()).addListener('resume', () => next());
  });

  async exit(): Promise<void> {
    await (await appPlugin()).exitApp();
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

  /** Outside the phone app nothing of this happens, so nothing is loaded for it. */
  private events<T>(listen: (next: (value: T) => void) => Promise<void>): Observable<T> {
    return new Observable<T>((subscriber) => {
      if (this.platform.isNative) {
        listen((value) => subscriber.next(value)).catch((error) => subscriber.error(error));
      }
    });
  }
}
