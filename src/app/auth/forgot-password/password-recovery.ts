import { Injector, Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import { AuthService } from '../../core/session/auth-service';
import { hasOktaFlow } from '../../core/session/okta-flow';

/** The one answer that means that no mail was sent. */
const notSent = 40;

/** Has whoever keeps the user's password mail a link for choosing a new one. */
@Service()
export class PasswordRecovery {
  private readonly auth = inject(AuthService);
  private readonly injector = inject(Injector);

  /** Whether the mail was sent; nothing if nobody knows. */
  async sendLink(username: string): Promise<boolean | undefined> {
    if (hasOktaFlow && (await this.isKnownAtOkta(username))) {
      const { OktaService } = await import('../../core/session/okta-service');
      return this.injector.get(OktaService).sendPasswordLink(username);
    }
    const reply = await firstValueFrom(this.auth.forgotPassword({ emailId: username }));
    return Number(reply?.status) !== notSent;
  }

  private async isKnownAtOkta(username: string): Promise<boolean> {
    const domain = username.split('@').at(-1) ?? '';
    const reply = await firstValueFrom(this.auth.doCheckAuth({ domain, username }));
    return isTrueValue(reply?.oktaEnabled) && isPresent(reply?.ssoId);
  }
}
