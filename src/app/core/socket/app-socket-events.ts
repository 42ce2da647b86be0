import { Service } from '@angular/core';
import { Subject } from 'rxjs';

/** Announces the signed-in user to the socket server and follows the events that concern every page. */
@Service()
export class AppSocketEvents {
  /** The user was announced and the app-wide events are subscribed. */
  readonly joinedToApp = new Subject<void>();

  joinAppSocket(): void {}

  enableDocumentPolling(): void {}

  enableConfigSocket(): void {}

  /** @param openLink gets the notice's data, a JSON text with `pushDeepLink`, when the user clicks it */
  enablePushNotificationSocket(_openLink: (data: string) => void): void {}
}
