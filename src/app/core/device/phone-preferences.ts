import { Service } from '@angular/core';
import { parseJson } from '../helpers/json';

/** Small values that outlive sign-outs and the web view's own storage. Nothing secret belongs here. */
@Service()
export class PhonePreferences {
  async get(key: string): Promise<unknown> {
    const { Preferences } = await import('@capacitor/preferences');
    const { value } = await Preferences.get({ key });
    return value === null ? undefined : parseJson(value);
  }

  async set(key: string, value: unknown): Promise<void> {
    const { Preferences } = await import('@capacitor/preferences');
    await Preferences.set({ key, value: JSON.stringify(value) });
  }
}
