import type { Type } from '@angular/core';

/** One way to see a piece of the app. */
export interface GalleryState {
  component: Type<unknown>;
  inputs?: Record<string, unknown>;
  /** Whose eyes see it; the address may ask for somebody else: `?as=patient`. */
  as?: 'nurse' | 'scheduler' | 'patient' | 'caregiver' | 'partner';
  /** Settings of the clinic that this state needs, such as `{ enable_multisite: '1' }`. */
  config?: Record<string, string>;
}

/** States by the name that they have in the address. */
export type GalleryStates = Readonly<Record<string, GalleryState>>;
