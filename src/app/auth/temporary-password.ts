import { Service } from '@angular/core';

/**
 * Hands the password of a first sign-in to the page that replaces it. It stays in memory, since
 * browsers write what travels with a navigation to the disk.
 */
@Service()
export class TemporaryPassword {
  private password?: string;

  keep(password: string): void {
    this.password = password;
  }

  /** Gives it once. */
  take(): string | undefined {
    const { password } = this;
    this.password = undefined;
    return password;
  }
}
