/*
 * Builds, from one signature request, the notice that it is sent again, without touching the
 * request.
 */
import { environment } from '../../../environments/environment';
import { localConfig } from '../../core/config/local-config';
import { AppConstants } from '../../core/constants/app-constants';
import type { SignatureRequest } from '../records';
import type { ResendNotice } from './resend-notice.events';

export function resendNotice(request: SignatureRequest): ResendNotice {
  const { signatureByUsers: signer, associateSignatureByUsers: associate } = request;
  const { notifyOnSubmitSignatureUsers: users, notifyOnSubmitSignatureRoles: roles } = request;
  const owner = { userId: request.ownerId, displayName: request.owner };
  // A missing or empty user or role list leaves its property out, while '4,7' becomes ['4', '7'].
  // The owner is notified only alongside a signer: signer and associate give [signer, owner,
  // associate], an associate alone gives just [associate]. The last map keeps nothing else of the
  // people.
  return {
    ...(users && { notifyOnSubmitSignatureUsers: users.split(',') }),
    ...(roles && { notifyOnSubmitSignatureRoles: roles.split(',') }),
    environment: environment.alias,
    serverBaseUrl: environment.apiServer,
    apiVersion: localConfig.apiVersion,
    documentId: request.id,
    createdOn: request.createdOn,
    ownerId: Number(request.ownerId),
    notifyUsers: [...(signer ? [signer, owner] : []), ...(associate ? [associate] : [])].map(
      ({ userId, displayName }) => ({ userId, displayName }),
    ),
    workflow: AppConstants.nonAppless,
  };
}
