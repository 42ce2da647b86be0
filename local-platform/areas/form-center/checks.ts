/*
 * Answers three questions that come up around filling in a form: whether a pending one may be
 * edited, whether a draft exists, and whether the patient has the record number that the chart
 * needs. The first two search the stored forms by form, person and admission, and then sort the
 * hits by the worklist they have for this user. None of them changes anything.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { fieldsOf } from '../../server/incoming';
import { Answer, type Route, type SignedInCall } from '../../server/route';
import { nameFor } from '../../world/names';
import type { World } from '../../world/world';
import { requireDefinition } from '../forms/definitions';
import { worklistOf, type FormEntry } from '../forms/entries';
import { requirePatient } from '../rights';
import { requireFormSender } from './rights';

export const checkRoutes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.checkAllowEditForm,
    answer: (call, { world }) => {
      const pending = formsAskedFor(world, call).filter(
        (form) =>
          worklistOf(world, form, call.user) === 'pending' &&
          requireDefinition(world, form.formId).allowsEdit,
      );
      // The user's own form is preferred to an earlier one from somebody else. If none is pending
      // and editable, the flag is an empty string.
      const found = pending.find(({ senderId }) => senderId === call.user.id) ?? pending.at(0);
      return found ? { ALLOWEDIT: '1', FROMID: String(found.senderId) } : { ALLOWEDIT: '' };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.checkDraftForm,
    answer: (call, { world }) => ({
      nodrafts: !formsAskedFor(world, call).some(
        (form) => worklistOf(world, form, call.user) === 'draft',
      ),
    }),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.getIntegrationStatus,
    answer: ({ user, body }, { world }) => {
      requireFormSender(user);
      const patient = requirePatient(world, user, fieldsOf(body)['patient_id']);
      // A missing record number is answered with status 400 and a message that names the patient.
      if (patient.mrn) return { success: true };
      const message = `${nameFor(world, patient, user)} has no record number, so this form will not reach their chart.`;
      return new Answer(400, { success: false, status: { code: 400, message } });
    },
  },
];

/** `patientid` ends in the patient's id; a form without a patient is asked for by the user's own. */
function formsAskedFor(world: World, { body }: SignedInCall): FormEntry[] {
  const { formid, patientid, admissionId } = fieldsOf(body);
  // Both '153--61' and plain '61' give 61. A missing value gives NaN, which matches no form. An
  // admission narrows the search only if one was sent.
  const personId = Number(String(patientid).split('--').at(-1));
  return world.forms.filter(
    (form) =>
      form.formId === Number(formid) &&
      (form.patientId ?? form.senderId) === personId &&
      (!admissionId || form.admissionId === admissionId),
  );
}
