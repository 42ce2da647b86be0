import { Privileges } from './privileges';

export const inviteTabs = ['patient', 'staff', 'partner'] as const;

type InviteTab = (typeof inviteTabs)[number];

/** What a user needs for each tab of each kind of page. */
export const tabPrivileges: Readonly<Record<'add' | 'invite', Record<InviteTab, Privileges>>> = {
  add: {
    patient: Privileges.addVirtualPatientUsers,
    staff: Privileges.addVirtualEnrolledStaffUsers,
    partner: Privileges.addVirtualPartnerUsers,
  },
  invite: {
    patient: Privileges.allowPatientEnrollment,
    staff: Privileges.allowStaffEnrollment,
    partner: Privileges.allowPartnerEnrollment,
  },
};
