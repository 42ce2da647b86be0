import { Service, inject } from '@angular/core';
import { storageKeys } from '../constants/storage-keys';
import { Keychain } from '../device/keychain';
import type { UserData } from '../state/user-data';
import { userOfFinger } from './remembered-names';

/** The password that the phone keeps behind a fingerprint or a face. */
@Service()
export class KeptPassword {
  private readonly keychain = inject(Keychain);

  /** For whoever has just changed theirs: the phone would sign in with the former one, and be refused. */
  replace({ userName, username }: UserData, password: string): void {
    const key = localStorage.getItem(storageKeys.touchIdKey);
    const owner = userOfFinger()?.toLowerCase();
    const isTheirs = [userName, username].some((name) => name && name.toLowerCase() === owner);
    // Some phones take long to answer, and nothing depends on it.
    if (key && isTheirs) this.keychain.keepPassword(key, password).catch(() => undefined);
  }
}
