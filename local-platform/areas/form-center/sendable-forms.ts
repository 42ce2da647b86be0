/*
 * Tells a sender what there is to send: the active forms, those of them that can go out about one
 * patient, and the tagged groups that a form accepts. Each route checks the sender's right first
 * and only then reads the world, which it leaves unchanged. Both form lists start from the same
 * filter for active definitions and end in the same mapping to the client's fields, so a change to
 * either helper shows up in both.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { fieldsOf } from '../../server/incoming';
import type { Route } from '../../server/route';
import type { World } from '../../world/world';
import { requireDefinition, type FormDefinition } from '../forms/definitions';
import { requirePatient } from '../rights';
import { requireFormSender } from './rights';

const facingTexts = { staff: 'true', patient: 'false', practitioner: AppConstants.practitioner };

export const sendableRoutes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.getForms,
    answer: ({ user, body }, { world }) => {
      requireFormSender(user);
      // Only the boolean true adds practitioner forms; a missing field or the string "true" leaves
      // them out.
      const withPractitioners = fieldsOf(body)['enable_practitioner_flow'] === true;
      return activeForms(world)
        .filter(({ facing }) => withPractitioners || facing !== 'practitioner')
        .map(sendableForm);
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.getPatientAssocForms,
    answer: ({ user, body }, { world }) => {
      requireFormSender(user);
      // Called for its check alone: the patient's id has no influence on which forms are listed.
      requirePatient(world, user, fieldsOf(body)['patientId']);
      // This flow opens the form at once, so there is no step in which to name a practitioner.
      const forms = activeForms(world).filter(
        ({ facing, needsPatient }) => needsPatient && facing !== 'practitioner',
      );
      return { patientForms: forms.map(sendableForm) };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.getTagDetails,
    answer: ({ user, query }, { world }) => {
      requireFormSender(user);
      const { userTagIds } = requireDefinition(world, query['tagId']);
      // A missing keyword becomes an empty string, which every name contains, so all groups of the
      // form come back. " Wound " turns into "wound" and finds "Wound care".
      const wanted = (query['searchKeyword'] ?? '').trim().toLowerCase();
      return world.userTags
        .filter(({ id, name }) => userTagIds.includes(id) && name.toLowerCase().includes(wanted))
        .map(({ id, name }) => ({ id: String(id), tag_name: name }));
    },
  },
];

function activeForms(world: World): FormDefinition[] {
  return world.formDefinitions.filter(({ isActive }) => isActive);
}

/** Each form is its own tag. */
function sendableForm(form: FormDefinition) {
  return {
    id: String(form.id),
    tagId: String(form.id),
    name: form.name,
    stafFacing: facingTexts[form.facing],
    patientAssociation: String(form.needsPatient),
    populatePreviousSubmission: String(form.populatesPrevious),
    confirmActionPrefill: 'false',
    externalFileExchange: 'false',
    staffFill: form.isStaffFill ? 'true' : '',
    sendCompletedForm: form.sendsCopies,
  };
}
