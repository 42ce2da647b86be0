import type { Id } from '../../core/helpers/ids';
import type { UserData } from '../../core/state/user-data';

/** A message or visit token as the server has read it. */
export interface TokenData {
  userId?: Id;
  tenantId?: Id;
  tokenExpire?: boolean;
  notificationMode?: string;
  chatRoomId?: Id;
  visitKey?: string;
}

export interface LinkedPatient {
  patientId?: Id;
  firstName?: string;
  lastName?: string;
  associationStatus?: string;
  enrollmentURL?: string;
}

/** The answer to a token's check, in one shape for all flows. */
export interface VerificationReply {
  status?: number | { code?: number };
  message?: string;
  error?: { message?: unknown };
  tokenExpire?: boolean;
  userId?: Id;
  tenantId?: Id;
  /** A refusal has only a `code` and a `message` here. */
  userData?: Partial<UserData> & { code?: number; message?: string };
  device?: string;
  /** The server wants a code, whatever this device remembers. */
  isCodeRequired?: boolean;
  /** Of a visit that opens without a check: its chat does not. */
  isChatLocked?: boolean;
  responseStatus?: { code?: number };
  tokenData?: TokenData;
  formDetails?: object;
  documentId?: Id;
  senderTenant?: Id;
  sourceId?: Id;
  fileToken?: string;
  completedFileName?: string;
  patientData?: LinkedPatient;
}

type Setting = string | null;

export interface ApplessConfiguration {
  /** For how many days a verification is remembered. */
  magicLinkVerificationExpiryTime?: Setting;
  magicLinkVerificationTokenExpirationTime?: Setting;
  enableAppLessHome?: Setting;
  enablePatientIdentityValidation?: Setting;
  /** Names with commas between them. */
  patientIdentityValidationFields?: Setting;
  otpSingleFieldEntry?: Setting;
  /** What a remembered verification has to equal. */
  userId?: Setting;
  tenantId?: Id | null;
  sendId?: Id | null;
  chatRoomId?: Id | null;
  documentId?: Id | null;
  navigateToApplessHome?: Setting;
  /** Of a home link, whose user is not known before the check. */
  tenantName?: Setting;
  roleName?: Setting;
}

/** The identity fields, then `otp` and `sessionId`, then `userId` and `notificationId` of a home login. */
export type IdentityValidationRequest = Record<string, string>;
