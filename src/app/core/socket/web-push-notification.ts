import { parseJson } from '../helpers/json';

export interface WebPushNotification {
  data: string;
  /** JSON text of a deep link. */
  push_deep_link?: string;
}

/** Shows a notification on the desktop; a click hands over the text of a record with `pushDeepLink`. */
export function showWebPushNotification(
  title: string,
  push: WebPushNotification,
  openLink: (data: string) => void,
): Notification | undefined {
  const link = push.push_deep_link ? parseJson<object | null>(push.push_deep_link) : null;
  const data = JSON.stringify({ pushDeepLink: link || { state: '' } });
  try {
    const notification = new Notification(title, {
      icon: 'assets/pwa/icon-72x72.png',
      body: push.data,
      requireInteraction: true,
      data,
    });
    notification.onclick = () => {
      // Not every browser brings the page to the front by itself.
      window.focus();
      openLink(data);
      notification.close();
    };
    return notification;
  } catch {
    // Browsers of some phones know notifications but let no page show one. The sound remains.
    return undefined;
  }
}
