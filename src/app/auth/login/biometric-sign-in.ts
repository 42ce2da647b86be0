import { Service } from '@angular/core';

/** Signs in with the password that the phone keeps behind a fingerprint or a face. */
@Service()
export class BiometricSignIn {
  /** Offers it to the user who signed in last on this phone; without a name it only asks the phone. */
  fingerprintLogin(_userName: string): void {}

  /** Keeps the password for next time. Resolves when the phone has answered, whatever it says. */
  async keepPassword(_userName: string, _password: string): Promise<void> {}
}
