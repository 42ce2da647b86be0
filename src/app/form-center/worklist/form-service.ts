/*
 * Maps raw worklist rows to the records that lists and row actions read, keeping the server's
 * fields and adding the app's names beside them. The one part with real decisions is the patient's
 * display name, which depends on whether the row is a draft, whom it faces and whether someone
 * acts for the patient.
 */
import { Service } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import type { FormWorklistAnswer, FormWorklistItem, FormWorklistRow } from './form-worklist-item';
import { isDatedByUpdate } from './worklist-tabs';

const { formDraftStatus, nullValue, practitionerFacingValue } = AppConstants;

/** Turns what the worklist endpoints answer into the records that screens use. */
@Service()
export class FormService {
  generalizeResponse(
    answer: FormWorklistAnswer | null | undefined,
    formType: string,
    formStatus: string,
  ): FormWorklistItem[] {
    // A missing answer or a null `response` gives an empty list. The row is spread first, so the
    // fields below win: `caregiver_displayname` turns from null into ' ', and `siteId` becomes a
    // number.
    return (answer?.response ?? []).map((row) => ({
      ...row,
      allowEdit: row.allow_edit,
      associated_user_id: isSet(row.caregiver_userid) ? row.caregiver_userid : 0,
      caregiver_displayname: row.caregiver_displayname || ' ',
      caregiverIdentityValue: row.cgiverIdentityValue,
      formId: row.form_id,
      tenantId: row.tenant_id,
      formName: row.form_name,
      fromName: row.createdUser,
      fromUsername: row.createdUserEmail,
      IdentityValue: row.cgiverIdentityValue ? '' : row.patientIdentityValue,
      patientDisplayName: this.patientName(row, formStatus),
      patientDOB: row.patientDob,
      patientFirstname: row.fname,
      patientLastname: row.lname,
      patienUsername: row.username,
      practitioner_id: row.practitionerid,
      appless_mode: row.applessMode,
      recipient_grp_id: row.fgrp,
      sent: row.senton,
      sent_status: row.status,
      sentId: row.sent_id,
      siteId: Number(row.siteId),
      staff_facing: row.staffFacing,
      displayLabel: row.form_name,
      time: isDatedByUpdate(formType) ? row.updatedtimestamp : row.senton,
      isRead: Number(row.unreadCount) !== 1,
      swipeButtons: [],
    }));
  }

  patientName(row: FormWorklistRow | null | undefined, formStatus: string): string {
    // The servers may also send a marker text for "no name", which must not reach the screen.
    if (!row?.patientName || row.patientName === nullValue) return '';
    const { patientName, createdUser } = row;
    const isForPractitioner = Number(row.facing_new) === practitionerFacingValue;

    if (formStatus === formDraftStatus) {
      // With a caregiver set, an original name 'A' and a patient name 'B' give 'A (B)'.
      if (isSet(row.caregiver)) return `${row.original_patient_displayname ?? ''} (${patientName})`;
      return isForPractitioner && createdUser === patientName ? ' ' : patientName;
    }
    // From here on the form was sent. A practitioner form shows the name in
    // `caregiver_displayname`, or nothing if that is the sender's own.
    const actedFor = row.caregiver_displayname ?? '';
    if (isForPractitioner) return actedFor === createdUser ? '' : actedFor;
    // With 'A' as caregiver name and 'B' as patient name, a `caregiver_userid` of 12 gives 'A
    // (B)', and 0 gives 'B'.
    return isSet(row.caregiver_userid) ? `${actedFor} (${patientName})` : patientName;
  }
}

/** The servers write "none" as 0 too. */
function isSet<T>(value: T): value is NonNullable<T> {
  // 0, '0' and false all convert to 0 and count as none.
  return isPresent(value) && Number(value) !== 0;
}
