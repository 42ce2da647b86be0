export type PhonePlatform = 'ios' | 'android';

export interface BridgeSetup {
  platform: PhonePlatform;
  userAgent: string;
  /** Method names by plugin. */
  plugins: Record<string, string[]>;
}

export interface PhoneEvent {
  plugin: string;
  name: string;
  data: unknown;
}

type Listener = (data: unknown) => void;

/** What the test puts into the page for this script. */
interface TestWindow {
  askPhone(plugin: string, method: string, options: unknown): Promise<unknown>;
  /** Hands out the waiting events that somebody listens for, written "Plugin.event". */
  takePhoneEvents(heard: string[]): Promise<PhoneEvent[]>;
  deliverPhoneEvents(): Promise<void>;
}

/**
 * Runs in the page before the app does, and puts there what a phone's web view has: the bridge to
 * the plugins, the in-app browser, and the signs by which the app knows a phone. It must not use
 * anything outside itself.
 */
export function installBridge({ platform, userAgent, plugins }: BridgeSetup): void {
  const page = window as unknown as TestWindow & Record<string, unknown>;
  const ask = (plugin: string, method: string, options?: unknown) =>
    page.askPhone(plugin, method, options ?? null);

  let listeners: {
    id: string;
    plugin: string;
    name: string;
    listener: Listener;
    shown?: number;
  }[] = [];
  let lastId = 0;
  const listen = (plugin: string, name: string, listener: Listener, shown?: number): string => {
    const id = String(++lastId);
    listeners.push({ id, plugin, name, listener, shown });
    void page.deliverPhoneEvents();
    return id;
  };
  page.deliverPhoneEvents = async () => {
    const heard = listeners.map(({ plugin, name }) => `${plugin}.${name}`);
    for (const { plugin, name, data } of await page.takePhoneEvents(heard)) {
      // The exit of a closed in-app page may come when the next is open, and is not that one's.
      const { shown } = (data ?? {}) as { shown?: number };
      listeners
        .filter((one) => one.plugin === plugin && one.name === name)
        .filter((one) => shown === undefined || one.shown === shown)
        .forEach(({ listener }) => listener(data));
    }
  };

  Object.defineProperty(navigator, 'userAgent', { get: () => userAgent });
  if (platform === 'ios') page['webkit'] = { messageHandlers: { bridge: {} } };
  else page['androidBridge'] = {};

  page['Capacitor'] = {
    isNativePlatform: () => true,
    getPlatform: () => platform,
    isPluginAvailable: (name: string) => name in plugins,
    PluginHeaders: Object.entries(plugins).map(([name, methods]) => ({
      name,
      methods: [
        { name: 'addListener' },
        { name: 'removeListener' },
        { name: 'removeAllListeners', rtype: 'promise' },
        ...methods.map((method) => ({ name: method, rtype: 'promise' })),
      ],
    })),
    nativePromise: async (plugin: string, method: string, options: unknown) => {
      // The app does so once it listens to the phone.
      if (plugin === 'SplashScreen' && method === 'hide') page['listensToPhone'] = true;
      if (method !== 'removeAllListeners') return ask(plugin, method, options);
      listeners = listeners.filter((one) => one.plugin !== plugin);
      return undefined;
    },
    nativeCallback: (
      plugin: string,
      method: string,
      options: { eventName: string; callbackId?: string },
      listener: Listener,
    ) => {
      if (method === 'addListener') return listen(plugin, options.eventName, listener);
      listeners = listeners.filter(({ id }) => id !== options.callbackId);
      return undefined;
    },
  };

  const browser = 'InAppBrowser';
  page['cordova'] = {
    InAppBrowser: {
      open: (url: string, target: string, features: string) => {
        void ask(browser, 'open', { url, target, features });
        const shown = Math.random();
        return {
          addEventListener: (name: string, listener: Listener) =>
            listen(browser, name, listener, shown),
          removeEventListener: (name: string, listener: Listener) => {
            listeners = listeners.filter((one) => one.name !== name || one.listener !== listener);
          },
          executeScript: (script: unknown, done?: Listener) =>
            void ask(browser, 'executeScript', script).then((value) => done?.([value])),
          insertCSS: (style: unknown, done?: Listener) =>
            void ask(browser, 'insertCSS', style).then((value) => done?.(value)),
          show: () => void ask(browser, 'show'),
          hide: () => void ask(browser, 'hide'),
          close: () => void ask(browser, 'close', { shown }),
        };
      },
    },
  };
  // A phone tells this to whoever asks, however late.
  const addListener = document.addEventListener.bind(document);
  document.addEventListener = (name: string, listener: never, options?: never) => {
    if (name === 'deviceready') setTimeout(listener);
    else addListener(name, listener, options);
    if (name === 'backbutton') page['hearsBackButton'] = true;
  };
}
