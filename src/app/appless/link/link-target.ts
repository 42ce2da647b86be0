/*
 * Maps each token flow to the route of its page and the navigation state handed to it. The reply
 * supplies the ids and data; the identity request matters only to documents and visits. The switch
 * has no default, so under strict null checks a new flow without a case fails to compile.
 */
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import type { TokenFlow } from './flows';
import type { IdentityValidationRequest, VerificationReply } from './link.records';

export interface LinkTarget {
  /** The path, then its parameters. */
  commands: unknown[];
  state?: object;
}

export const viewDocumentPath = `${RoutePaths.documentCenter}/view-document`;

/** Empty for a kind of file that the app does not know. */
export function downloadEndpoint(sourceId: unknown): string {
  // `Number` lets an id match whether it is text or a number; a missing one becomes NaN and ends
  // as the empty string.
  if (Number(sourceId) === AppConstants.sourceId.form) return ApiEndpoints.formDownload;
  return Number(sourceId) === AppConstants.sourceId.document ? ApiEndpoints.documentDownload : '';
}

/** The page that a verified token link is for. */
export function linkTarget(
  flow: TokenFlow,
  reply: VerificationReply,
  request: IdentityValidationRequest,
): LinkTarget {
  // Not every flow's reply has `tokenData`; the fallback keeps the destructuring from throwing.
  const { visitKey, chatRoomId } = reply.tokenData ?? {};
  switch (flow) {
    case 'forms': {
      const form = { ...reply.formDetails, interactionChannel: AppConstants.appless };
      const state = {
        viewData: { form },
        appLessResponse: reply,
        formStatus: AppConstants.formPendingStatus,
      };
      return { commands: [RoutePaths.viewForms], state };
    }
    case 'document':
      // The identity fields travel as state, which keeps them out of the path.
      return { commands: [viewDocumentPath, reply.documentId, reply.senderTenant], state: request };
    case 'download':
      return {
        commands: [RoutePaths.download],
        state: {
          downloadLink: downloadEndpoint(reply.sourceId),
          extraParams: { applessFileToken: reply.fileToken },
          fileName: reply.completedFileName ?? '',
          isExternalLink: false,
        },
      };
    case 'visit-view':
      // The lock goes once the request has an `otp` key, whatever its value: a locked visit with
      // `{}` stays locked, with `{ otp: '1234' }` it does not.
      return {
        commands: [RoutePaths.scheduleCenterVisitsView, visitKey],
        state: {
          data: {
            visitKey,
            disableCalendarView: true,
            isChatLocked: !!reply.isChatLocked && !('otp' in request),
          },
        },
      };
    case 'user-consent':
      return { commands: [RoutePaths.userConsent], state: { patientData: reply.patientData } };
    case 'message':
      return { commands: [RoutePaths.chatRoom, chatRoomId] };
  }
}
