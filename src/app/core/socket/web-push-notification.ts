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

export async function playNotificationSound(address: string): Promise<void> {
  if (!('AudioContext' in globalThis)) return;
  const player = new AudioContext();
  try {
    const response = await fetch(address);
    const source = player.createBufferSource();
    source.buffer = await player.decodeAudioData(await response.arrayBuffer());
    source.connect(player.destination);
    source.start();
    // Not when the tone ends: on a page that nobody has touched yet, browsers never play it.
    setTimeout(() => void player.close(), source.buffer.duration * 1000 + 1000);
  } catch (error) {
    console.error('Error decoding audio data:', error);
    await player.close();
  }
}
