import { Service } from '@angular/core';

/** Where a notification or an opened address leads. */
export interface PushDeepLink {
  /** One of `deepLinkingStates`. */
  state: string;
  targetID?: number | string;
  targetName?: string;
  [field: string]: unknown;
}

/** Opens the page that a notification or an opened address is about. */
@Service()
export class DeepLinks {
  deepLinkRedirect(_link: PushDeepLink): void {}

  /** @param _data the data of a tapped notification, a JSON text with `pushDeepLink` */
  addRouteLink(_data: string): void {}
}
