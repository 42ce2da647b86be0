import { type Page, expect } from '@playwright/test';

import { installBridge, type PhoneEvent, type PhonePlatform } from './phone-bridge';
import { ordinaryPlugins, type PhonePlugins } from './phone-plugins';

export interface PhoneCall {
  plugin: string;
  method: string;
  options: unknown;
}

const userAgents = {
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_1 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148',
  android:
    'Mozilla/5.0 (Linux; Android 15; Pixel 8; wv) AppleWebKit/537.36 Chrome/126.0 Mobile Safari/537.36',
};

/**
 * Stands in for a phone, so that the page believes it runs in the phone app and its real phone code
 * is what the test drives:
 *
 *     const phone = await Phone.hold(page, 'android'); // before the page is opened
 *     await page.goto('/');
 *     await phone.tapNotification({ 'user-data': { pushDeepLink } });
 *     expect(phone.asked('PushNotifications', 'register')).toHaveLength(1);
 *
 * A plugin is a record of methods that run in the test. Those of an ordinary phone are there (see
 * phone-plugins.ts). A test adds others, or other answers, when it takes the phone up:
 *
 *     const files = new Map<string, string>();
 *     await Phone.hold(page, 'ios', {
 *       Filesystem: { writeFile: ({ path, data }: File) => void files.set(path, data) },
 *       Keychain: { read: () => Promise.reject(new Error('Fingerprint not recognised')) },
 *     });
 *
 * and may replace a method later: `phone.plugins.Geolocation.getCurrentPosition = () => ...`. A plugin
 * or method that nobody gave is missing on the phone, and the app is told so. What plugins remember
 * lives in the test, so it outlasts reloads as on a real phone.
 *
 * The in-app browser is a plugin like the others: the test reads `asked('InAppBrowser', 'open')`,
 * answers `executeScript`, and fires "loadstart", "loadstop", "loaderror" and "exit".
 */
export class Phone {
  /** Everything that the app asked of the phone, oldest first. */
  readonly calls: PhoneCall[] = [];
  private events: PhoneEvent[] = [];

  private constructor(
    private readonly page: Page,
    readonly plugins: PhonePlugins,
  ) {}

  static async hold(page: Page, platform: PhonePlatform, own: PhonePlugins = {}): Promise<Phone> {
    const plugins = ordinaryPlugins(platform);
    for (const [name, methods] of Object.entries(own)) {
      plugins[name] = { ...plugins[name], ...methods };
    }
    const phone = new Phone(page, plugins);
    // A phone serves the app's files to itself, without a web server's security policy.
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('Page.setBypassCSP', { enabled: true });
    await page.exposeFunction('askPhone', (plugin: string, method: string, options: unknown) =>
      phone.answer({ plugin, method, options }),
    );
    await page.exposeFunction('takePhoneEvents', (heard: string[]) => phone.take(heard));
    await page.addInitScript(installBridge, {
      platform,
      userAgent: userAgents[platform],
      plugins: Object.fromEntries(
        Object.entries(plugins).map(([name, methods]) => [name, Object.keys(methods)]),
      ),
    });
    return phone;
  }

  /** The app keeps what its next start may need while the user is at work already. */
  async untilUserIsKept(): Promise<void> {
    const secrets = () => this.asked<{ key: string }>('NativeBiometric', 'setData');
    await expect.poll(() => secrets().some(({ key }) => key.startsWith('password:'))).toBe(true);
    await expect.poll(() => this.asked('CapacitorSQLite', 'run')).not.toHaveLength(0);
    // The phone may be quicker than the home page.
    await expect(this.page).not.toHaveURL(/login/);
  }

  /** The options of each call of a plugin's method. */
  asked<T = unknown>(plugin: string, method: string): T[] {
    return this.calls
      .filter((call) => call.plugin === plugin && call.method === method)
      .map(({ options }) => options as T);
  }

  /**
   * Something happens on the phone. It waits for the app's first listener, as what starts an app
   * does, so a test may also fire it before it opens the page.
   */
  async fire(plugin: string, name: string, data: unknown = null): Promise<void> {
    this.events.push({ plugin, name, data });
    // Nothing listens in an empty or changing page; the next one asks by itself.
    await this.page
      .evaluate(() => (window as { deliverPhoneEvents?: () => unknown }).deliverPhoneEvents?.())
      .catch(() => undefined);
  }

  pause(): Promise<void> {
    return this.fire('App', 'pause');
  }

  resume(): Promise<void> {
    return this.fire('App', 'resume');
  }

  /** Android's button, which the kit hears once the browser is idle, and the app a moment later. */
  async pressBack(): Promise<void> {
    await this.page.waitForFunction(
      () => 'hearsBackButton' in window && 'listensToPhone' in window,
    );
    await this.page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  }

  /** A link elsewhere on the phone, or a sign-in in its browser, opens the app. */
  openBy(address: string): Promise<void> {
    return this.fire('App', 'appUrlOpen', { url: address });
  }

  tapNotification(data: object): Promise<void> {
    const notification = { id: '1', data };
    return this.fire('PushNotifications', 'pushNotificationActionPerformed', {
      actionId: 'tap',
      notification,
    });
  }

  /** Taps a notification that the app itself showed, by default the last one. */
  tapLocalNotification(at = -1): Promise<void> {
    const shown = this.asked<{ notifications: unknown[] }>('LocalNotifications', 'schedule');
    return this.fire('LocalNotifications', 'localNotificationActionPerformed', {
      actionId: 'tap',
      notification: shown.flatMap(({ notifications }) => notifications).at(at),
    });
  }

  private answer(call: PhoneCall): unknown {
    this.calls.push(call);
    return this.plugins[call.plugin][call.method](call.options as never, this);
  }

  private take(heard: string[]): PhoneEvent[] {
    const isHeard = ({ plugin, name }: PhoneEvent) => heard.includes(`${plugin}.${name}`);
    const taken = this.events.filter(isHeard);
    this.events = this.events.filter((event) => !isHeard(event));
    return taken;
  }
}
