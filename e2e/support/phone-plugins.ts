/*
 * Builds the plugins that a phone has unless a test says otherwise. `Phone.hold` merges a test's
 * own methods over this record and tells the page the resulting names; a call from the page then
 * runs the method here, in the test. Channels and preferences live in maps made anew for each
 * `ordinaryPlugins` call, so two phones don't share them.
 */
import type { Phone } from './phone';
import type { PhonePlatform } from './phone-bridge';
import { phoneCalls } from './phone-calls';
import { phoneFiles } from './phone-files';
import { phoneMedia } from './phone-media';
import { phoneDatabase, phoneKeychain } from './phone-storage';

/** What a plugin does when the app calls it; the answer goes back, an error refuses. */
export type PhoneMethod = (options: never, phone: Phone) => unknown;
/**
 * By plugin name, then by method name. The bridge announces exactly these names to the app, so
 * adding a key also changes what the app finds available.
 */
export type PhonePlugins = Record<string, Record<string, PhoneMethod>>;

/** A phone whose owner allows everything. */
export function ordinaryPlugins(platform: PhonePlatform): PhonePlugins {
  const channels = new Map<string, { id: string }>();
  const preferences = new Map<string, string>();
  const isIos = platform === 'ios';
  return {
    App: { exitApp: () => undefined },
    CapacitorSQLite: phoneDatabase(platform),
    Device: {
      getInfo: () => ({
        platform,
        operatingSystem: platform,
        osVersion: isIos ? '18.1' : '15',
        manufacturer: isIos ? 'Apple' : 'Google',
        model: isIos ? 'iPhone16,1' : 'Pixel 8',
        isVirtual: false,
        webViewVersion: '126.0',
      }),
      getId: () => ({ identifier: 'test-phone' }),
    },
    ...phoneCalls(platform),
    ...phoneFiles(),
    ...phoneMedia(),
    Geolocation: {
      getCurrentPosition: () => ({
        timestamp: Date.now(),
        coords: { latitude: 40.7, longitude: -74, accuracy: 5 },
      }),
    },
    InAppBrowser: {
      // Loads nothing and reports nothing. A test that needs `loadstop` fires it, or takes the
      // methods of `realInAppBrowser`.
      open: () => undefined,
      executeScript: () => undefined,
      insertCSS: () => undefined,
      show: () => undefined,
      hide: () => undefined,
      // `closed` carries the number that the bridge gave this in-app page. Sent back with the
      // exit, it keeps the event from listeners of a page opened later.
      close: (closed: object, phone) => phone.fire('InAppBrowser', 'exit', closed),
    },
    LocalNotifications: {
      // Answers with the ids alone; `tapLocalNotification` takes the full notifications from the
      // recorded calls.
      schedule: ({ notifications }: { notifications: { id: number }[] }) => ({
        notifications: notifications.map(({ id }) => ({ id })),
      }),
    },
    NativeBiometric: phoneKeychain(),
    Preferences: {
      // A missing key answers null, but a stored empty string comes back as it is, which `||`
      // would turn into null.
      get: ({ key }: { key: string }) => ({ value: preferences.get(key) ?? null }),
      set: ({ key, value }: { key: string; value: string }) => void preferences.set(key, value),
      remove: ({ key }: { key: string }) => void preferences.delete(key),
      keys: () => ({ keys: [...preferences.keys()] }),
      clear: () => preferences.clear(),
    },
    PushNotifications: {
      checkPermissions: () => ({ receive: 'prompt' }),
      requestPermissions: () => ({ receive: 'granted' }),
      // The token comes as an event and not as the answer. It waits until the app listens for
      // `registration`, so the app may register first.
      register: (_, phone) => phone.fire('PushNotifications', 'registration', { value: 'token-1' }),
      listChannels: () => ({ channels: [...channels.values()] }),
      createChannel: (channel: { id: string }) => void channels.set(channel.id, channel),
      deleteChannel: ({ id }: { id: string }) => void channels.delete(id),
      removeAllDeliveredNotifications: () => undefined,
    },
    SplashScreen: { show: () => undefined, hide: () => undefined },
    StatusBar: { setBackgroundColor: () => undefined },
  };
}
