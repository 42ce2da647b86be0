import { DOCUMENT, Service, inject } from '@angular/core';
import { filter, firstValueFrom, fromEvent, startWith } from 'rxjs';

/** What the phone keeps for the app in its own encrypted store. Browsers have none. */
@Service()
export class Keychain {
  private readonly document = inject(DOCUMENT);

  /** Whether the phone can tell its owner by a fingerprint or a face. */
  async isBiometryAvailable(): Promise<boolean> {
    const { NativeBiometric } = await import('@capgo/capacitor-native-biometric');
    // A weak check, such as some phones' face recognition, opens no protected entry.
    return (await NativeBiometric.isAvailable()).strongBiometryIsAvailable;
  }

  async hasPassword(userName: string): Promise<boolean> {
    const { NativeBiometric } = await import('@capgo/capacitor-native-biometric');
    return (await NativeBiometric.isDataSaved({ key: passwordKey(userName) })).isSaved;
  }

  /** Asks for the finger or face first. Fails when the user declines or is not recognised. */
  async readPassword(userName: string, prompt: string): Promise<string> {
    const { NativeBiometric } = await import('@capgo/capacitor-native-biometric');
    const key = passwordKey(userName);
    return (await NativeBiometric.getSecureData({ key, reason: prompt, title: prompt })).value;
  }

  async keepPassword(userName: string, password: string): Promise<void> {
    const { AccessControl, NativeBiometric } = await import('@capgo/capacitor-native-biometric');
    await NativeBiometric.setData({
      key: passwordKey(userName),
      value: password,
      // Whoever adds a finger to the phone later does not get in with it.
      accessControl: AccessControl.BIOMETRY_CURRENT_SET,
    });
  }

  /** Nothing when there is none, or none that can be read: a restored backup lacks the phone's key. */
  async readSecret(name: string): Promise<string | undefined> {
    const { NativeBiometric } = await import('@capgo/capacitor-native-biometric');
    await this.assertUnlocked();
    if (!(await NativeBiometric.isDataSaved({ key: name })).isSaved) return undefined;
    const read = async () => (await NativeBiometric.getData({ key: name })).value;
    // Some phones fail now and then, and what the secret has locked would be lost with it.
    return read()
      .catch(read)
      .catch(() => undefined);
  }

  async keepSecret(name: string, value: string): Promise<void> {
    const { NativeBiometric } = await import('@capgo/capacitor-native-biometric');
    await NativeBiometric.setData({ key: name, value });
  }

  /** A locked phone denies having any entry, and may start the app unseen all the same. */
  private async assertUnlocked(): Promise<void> {
    const changes = fromEvent(this.document, 'visibilitychange').pipe(startWith(null));
    await firstValueFrom(changes.pipe(filter(() => !this.document.hidden)));
  }
}

function passwordKey(userName: string): string {
  return `password:${userName}`;
}
