/*
 * Gathers in one plain object what the socket message about a resent request carries, as its
 * return type requires.
 */
import { environment } from '../../../environments/environment';
import { localConfig } from '../../core/config/local-config';
import { AppConstants } from '../../core/constants/app-constants';
import type { SignatureRequest } from '../records';
import type { ResendSystemMessage } from './resend.events';

export function resendSystemMessage(request: SignatureRequest): ResendSystemMessage {
  // Signer and associate are tested for presence only, so a placeholder person with the id 0 would
  // still be listed.
  const { signatureByUsers: signer, associateSignatureByUsers: associate } = request;
  const { notifyOnSubmitSignatureUsers: users, notifyOnSubmitSignatureRoles: roles } = request;
  const owner = { userId: request.ownerId, displayName: request.owner };
  // Each conditional spread adds its key only for a non-empty string. The number of notified
  // people thus runs from none, without signer and associate, to three with both.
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
