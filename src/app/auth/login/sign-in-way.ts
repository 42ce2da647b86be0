import { isPresent, isTrueValue } from '../../core/helpers/blank';
import { AuthLinkReply } from '../../core/session/auth-service';

export type SignInWay =
  | { by: 'learningPlatform'; idpId: string; link: string }
  | { by: 'identityProvider'; link: string }
  /** `okta`: not used, the user signs in there, or this password sign-in moves the account there. */
  | { by: 'password'; okta: 'off' | 'on' | 'migrates' };

export function isLearningPlatformOn(reply: AuthLinkReply): boolean {
  return isTrueValue(reply.talentlmsEnabled) && isPresent(reply.talentlmsIdpId);
}

/** How people of this mail domain sign in. A link to their own provider counts before all else. */
export function signInWay(reply: AuthLinkReply, hasOktaFlow: boolean): SignInWay {
  const { app_auth_link: link, talentlmsIdpId: idpId = '', ssoId } = reply;
  if (isPresent(link)) {
    return hasOktaFlow && isLearningPlatformOn(reply)
      ? { by: 'learningPlatform', idpId, link }
      : { by: 'identityProvider', link };
  }
  if (!isTrueValue(reply.oktaEnabled)) return { by: 'password', okta: 'off' };
  return { by: 'password', okta: isPresent(ssoId) ? 'on' : 'migrates' };
}
