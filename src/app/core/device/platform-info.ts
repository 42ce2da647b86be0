import { Service, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';

type PlatformName = Parameters<Platform['is']>[0];

/** Where the app runs. It cannot change while the app runs, so these are plain values. */
@Service()
export class PlatformInfo {
  private readonly names = inject(Platform).platforms();

  /** Every name that fits this device, joined with "-", as the activity log wants them. */
  readonly platforms = this.names.join('-');

  /** Inside the phone app, where the phone's plugins answer. */
  readonly isNative = this.is('hybrid');

  /** The phone's own browser counts as "web": it has none of what the phone app offers. */
  readonly platformValue: 'ios' | 'android' | 'web' = !this.isNative
    ? 'web'
    : this.is('ios')
      ? 'ios'
      : this.is('android')
        ? 'android'
        : 'web';

  /** For finer questions, such as "ipad", "tablet" or "mobileweb" (a phone's browser). */
  is(name: PlatformName): boolean {
    return this.names.includes(name);
  }
}
