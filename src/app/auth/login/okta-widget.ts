import type { Cookies } from '@okta/okta-auth-js/authn';
import type { OktaSignIn, WidgetOptions } from '@okta/okta-signin-widget/classic';

export type Widget = InstanceType<typeof OktaSignIn>;
type WidgetWindow = Window & { OktaSignIn?: typeof OktaSignIn };

/** Element of the login page that the widget is drawn into. */
export const widgetPlace = 'sign-in-widget';

const folder = 'assets/okta/';

/**
 * The widget comes as files of its own and not in the app's bundles, which every device keeps a copy
 * of: few installations have an identity service.
 */
export async function createWidget(page: Document, options: WidgetOptions): Promise<Widget> {
  const window = page.defaultView as WidgetWindow;
  if (!window.OktaSignIn) {
    const script = page.createElement('script');
    script.src = `${folder}js/okta-sign-in.classic.min.js`;
    await Promise.all([
      added(page, script),
      ...['css/okta-sign-in.min.css', 'in-house.css'].map((file) => {
        const sheet = page.createElement('link');
        sheet.rel = 'stylesheet';
        sheet.href = folder + file;
        return added(page, sheet);
      }),
    ]);
  }
  const widget = new window.OktaSignIn!(options);
  // Its client keeps where a sign-in stands in a cookie, which all requests for the app's own files
  // would carry.
  const { storageUtil } = widget.authClient.options;
  if (storageUtil) storageUtil.storage = inMemory(new Map());
  return widget;
}

/** Does in the widget's own form what the user has done in that of the page. */
export function submitWidget(page: Document, username: string, password: string): void {
  const fields = { 'okta-signin-username': username, 'okta-signin-password': password };
  for (const [id, value] of Object.entries(fields)) {
    const input = page.getElementById(id) as HTMLInputElement;
    input.value = value;
    input.dispatchEvent(new Event('input', { bubbles: true }));
  }
  page.getElementById('okta-signin-submit')?.click();
}

function inMemory(values: Map<string, string>): Cookies {
  return {
    set: (name, value) => {
      values.set(name, value);
      return value;
    },
    get: (name = '') => values.get(name) ?? '',
    delete: (name) => {
      values.delete(name);
      return name;
    },
  };
}

function added(page: Document, element: HTMLScriptElement | HTMLLinkElement): Promise<void> {
  return new Promise((resolve, reject) => {
    element.onload = () => resolve();
    element.onerror = () => {
      element.remove();
      reject(new Error('The identity widget could not be loaded'));
    };
    page.head.append(element);
  });
}
