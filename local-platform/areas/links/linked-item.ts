/*
 * Finds the item that a link's claims name and checks that it is still this person's before
 * anything about it is told. The world is read at each call, so a cancellation or a lost
 * membership counts from the next call on. A form goes out as a whole worklist row under the app's
 * names, while documents, rooms and visits go out as ids.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { FormWorklistItem } from '../../../src/app/form-center';
import type { LinkClaims } from '../../world/link-tokens';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { peopleOf } from '../documents/requests';
import { worklistRow } from '../form-center/worklist-row';
import { fillersOf, mayFill, type FormEntry } from '../forms/entries';
import { findRoom, memberOf } from '../messaging/rooms';
import { isOwnVisit } from '../visits/visits';
import { consentDetails } from './consent';
import { downloadDetails } from './downloads';

/**
 * What the app needs to open a link's item. A text says why there is nothing left to do; nothing
 * at all means that the item is gone, or no longer this person's.
 */
export function linkedItem(
  world: World,
  person: Person,
  claims: LinkClaims,
): object | string | undefined {
  const { flow, itemId } = claims;
  switch (flow) {
    case 'forms': {
      const form = world.forms.find(({ id }) => id === itemId);
      // A missing form ends here too, since undefined never equals the person's id. Being the
      // recipient is not enough: the person must also be among those who fill in the form now.
      if (form?.recipientId !== person.id || !fillersOf(world, form).includes(person)) {
        return undefined;
      }
      if (mayFill(world, form, person)) return { formDetails: formDetails(world, form, person) };
      // Reached only when the form can no longer be filled in. A form both canceled and submitted
      // is reported as canceled.
      return form.cancellation
        ? 'This form was canceled by its sender. There is nothing left to fill in.'
        : 'This form has already been submitted. You can close this page.';
    }
    case 'document': {
      const request = world.signatureRequests.find(({ id }) => id === itemId);
      if (!request || !peopleOf(world, request).includes(person.id)) return undefined;
      // Comes after the check of people, so that others do not learn that a document was canceled.
      if (request.cancellation)
        return 'This document was canceled by its sender. There is nothing left to sign.';
      return { documentId: request.id, senderTenant: world.tenant.id };
    }
    case 'message': {
      const room = findRoom(world, itemId);
      return room && memberOf(world, room, person.id) && { chatRoomId: room.id };
    }
    case 'visit-view': {
      const visit = world.visits.find(({ key }) => key === itemId);
      return visit && isOwnVisit(world, visit, person) ? { visitKey: visit.key } : undefined;
    }
    case 'download':
      return downloadDetails(world, claims);
    // Any flow not named above is treated as a consent.
    default:
      return consentDetails(world, person, claims);
  }
}

/** The ids alone: what an item is called and says is for whom it was sent to. */
export function withoutContent(details: object): object {
  // Details are filtered by key, so a new key with content must be added here or it passes
  // through. The given object itself stays unchanged.
  const content = ['formDetails', 'completedFileName'];
  return Object.fromEntries(Object.entries(details).filter(([name]) => !content.includes(name)));
}

/**
 * Spreads the worklist row first and then adds the same values under further names, so `senton`
 * also appears as `sent` and `time`. Later keys win, which is how a missing caregiver name becomes
 * a space.
 */
function formDetails(
  world: World,
  form: FormEntry,
  person: Person,
): Partial<FormWorklistItem> & { isCampaignForm: boolean } {
  const row = worklistRow(world, form, person, AppConstants.formPendingStatus);
  return {
    ...row,
    isCampaignForm: false,
    caregiver_displayname: row.caregiver_displayname ?? ' ',
    formId: row.form_id,
    formName: row.form_name,
    displayLabel: row.form_name,
    sentId: row.sent_id,
    sent: row.senton,
    time: row.senton,
    sent_status: row.status,
    tenantId: row.tenant_id,
    siteId: form.siteId,
    allowEdit: row.allow_edit,
    staff_facing: row.staffFacing,
    appless_mode: row.applessMode,
    fromName: row.createdUser,
    fromUsername: row.createdUserEmail,
    recipient_grp_id: row.fgrp,
    practitioner_id: row.practitionerid,
    associated_user_id: row.caregiver_userid ?? 0,
    patientDisplayName: row.patientName ?? '',
    patientFirstname: row.fname,
    patientLastname: row.lname,
    patientDOB: row.patientDob,
    patienUsername: row.username,
    isRead: form.isRead,
  };
}
