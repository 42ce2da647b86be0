import { AppConstants } from '../../core/constants/app-constants';
import { isPlainObject } from '../../core/helpers/blank';
import { isTokenValidateAPI, type TokenFlow } from './flows';
import type { TokenData, VerificationReply } from './link.records';

type UserRecord = VerificationReply['userData'];

/** Each server wraps its answer in a way of its own. */
export interface WireReply extends VerificationReply {
  data?: Omit<VerificationReply, 'userData'> & {
    userSessionData?: { status?: number; message?: string; response?: UserRecord };
    userData?: { response?: UserRecord };
    tokenData?: TokenData;
    errors?: { tokenExpire?: boolean }[];
  };
}

/** The server's own message is to be shown. */
export const showsMessage = 505;

export function normaliseReply(flow: TokenFlow, wire: WireReply | null): VerificationReply {
  const { data, ...reply } = wire ?? {};
  const responseStatus = typeof reply.status === 'object' ? reply.status : undefined;
  if (isTokenValidateAPI(flow))
    return (data as VerificationReply | undefined) ?? { ...reply, responseStatus };
  const tokenData = data?.tokenData;
  if (flow === 'visit-view') {
    const userData = data?.userData?.response;
    return {
      ...reply,
      userData,
      userId: userData?.userId,
      tenantId: userData?.tenantId,
      tokenData,
    };
  }
  if (flow !== 'message') return reply;
  if (data?.userSessionData?.status === showsMessage) return data.userSessionData;
  return {
    ...reply,
    userData: data?.userSessionData?.response,
    userId: tokenData?.userId,
    tokenExpire: tokenData?.tokenExpire,
    tenantId: String(tokenData?.tenantId ?? ''),
    tokenData,
    responseStatus,
    status: data?.status,
  };
}

/** A failed call as a reply, or as the text that stands for a failure on the way. */
export function normaliseFailure(flow: TokenFlow, failure: unknown): VerificationReply | string {
  // The visit server's failures come raw: without an answer, as the browser's own error.
  if (!isPlainObject(failure) || failure instanceof Error || failure instanceof Event)
    return String(failure);
  const { data, ...body } = failure as WireReply;
  if (flow !== 'message' || !data?.errors) return body;
  return {
    ...body,
    tokenExpire: data.errors[0]?.tokenExpire,
    status: AppConstants.loginResponseStatus.invalid,
  };
}
