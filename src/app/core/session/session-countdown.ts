import { InjectionToken, Type } from '@angular/core';

/** Loads the component that asks whether an idle session shall go on; it dismisses with the answer. */
export const SESSION_COUNTDOWN = new InjectionToken<() => Promise<Type<unknown>>>(
  'session countdown',
);
