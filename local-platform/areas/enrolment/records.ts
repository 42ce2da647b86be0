import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { InviteTab } from '../../../src/app/user-enrolment/enrolment.records';
import type { World } from '../../world/world';

/** A role that new staff and partners can be given. */
export interface Role {
  id: number;
  name: string;
  group: number;
  /** Is given only to staff whom a provider delegates to. */
  isDelegated?: boolean;
  /** The roles that it may delegate to. */
  delegatesTo?: number[];
}

export interface ReferralCode {
  code: string;
  kind: InviteTab;
  /** Unset for the clinic's own. */
  ownerId?: number;
}

/** It is open until the invitee chooses a password on the enrolment site, outside the app. */
export interface OpenInvitation {
  id: number;
  userType: string;
  firstName: string;
  lastName: string;
  userName: string;
  email: string;
  mobile: string;
  invitedBy: number;
  referralCode: string;
  /** The invitee's record. Delegated staff have none yet, and name their provider's. */
  virtualUserId?: number;
  delegatorId?: number;
  /** That of delegated staff. */
  roleId?: number;
  patientId?: number;
}

/** A contact is asked to look after a patient. An enrolled one does so only once they accept. */
export interface LinkRequest {
  patientId: number;
  contactId: number;
  relation: string;
  askedBy: number;
  status: 'pending' | 'accepted' | 'rejected';
}

declare module '../../world/world' {
  interface World {
    roles: Role[];
    referralCodes: ReferralCode[];
    invitations: OpenInvitation[];
    linkRequests: LinkRequest[];
    /** Each enrolment with the middleware's reply, as the app stored them. */
    enrolmentSubmissions: Record<string, unknown>[];
  }
}

declare module '../../world/people' {
  interface Person {
    staffId?: string;
    homeSiteId?: number;
    /** Of a partner, as staff typed it. */
    organisation?: string;
    countryIsoCode?: string;
  }
}

const { staffGroupId, partnerGroupId } = AppConstants;

export function seedEnrolment(world: World): void {
  world.roles = [
    { id: 2, name: 'Nurse', group: staffGroupId },
    { id: 4, name: 'Scheduler', group: staffGroupId },
    { id: 5, name: 'Pharmacist', group: staffGroupId },
    { id: 6, name: 'Physician', group: staffGroupId },
    { id: 20, name: 'Partner', group: partnerGroupId },
    { id: 21, name: 'Provider', group: partnerGroupId, delegatesTo: [22, 23] },
    { id: 22, name: 'Medical assistant', group: partnerGroupId, isDelegated: true },
    { id: 23, name: 'Practice manager', group: partnerGroupId, isDelegated: true },
  ];
  world.referralCodes = [
    { code: 'LARK-PATIENT', kind: 'patient' },
    { code: 'LARK-STAFF', kind: 'staff' },
    { code: 'LARK-PARTNER', kind: 'partner' },
    { code: 'OKAFOR-PATIENT', kind: 'patient', ownerId: 35 },
  ];
  world.invitations = [];
  world.linkRequests = [];
  world.enrolmentSubmissions = [];
}
