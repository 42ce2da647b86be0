/*
 * Carries out the actions on a single worklist row: archive, restore, delete a draft, cancel. Each
 * one first fetches the form through requireForm on behalf of the user, then checks its state and
 * changes the stored entry. Archiving concerns one user and refreshes that user's app alone,
 * whereas deleting and canceling are announced for the form.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route, type SignedInCall } from '../../server/route';
import { nowInSeconds } from '../../world/clock';
import { isInPatientGroup } from '../../world/patient-access';
import type { Person } from '../../world/people';
import { announceForm } from '../forms/announcements';
import { nameOfForm, requireForm, worklistOf, type FormEntry } from '../forms/entries';
import { requirePrivilege } from '../rights';

const { statusFailure, successStatus } = AppConstants;

export const rowActionRoutes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.deleteSentForm,
    answer: (call, platform) => setArchived(platform, call, true),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.restoreSentForm,
    answer: (call, platform) => setArchived(platform, call, false),
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.deleteDraftForm,
    answer: ({ user, body }, platform) => {
      const { world } = platform;
      const form = requireForm(world, fieldsOf(body)['id'], user);
      // Once a form has left the draft state it must not vanish, so the state is tested before the
      // entry is removed.
      if (form.state !== 'draft') throw new Refusal(409, 'This form is no longer a draft.');
      world.forms = world.forms.filter((one) => one !== form);
      announceForm(platform, form);
      return { status: successStatus };
    },
  },
  {
    method: 'PUT',
    endpoint: ApiEndpoints.cancelForm,
    // Accepts one request or a list. Entries are handled in order, and a refusal by
    // whyNotCancelled fails just its own entry, but an error thrown by requireForm ends the whole
    // call after earlier entries have been canceled.
    answer: ({ user, body }, platform) => ({
      response: [body].flat().map((request) => cancel(platform, user, fieldsOf(request))),
    }),
  },
];

/** Each user has an archive of their own. */
function setArchived(
  { world, sockets }: Platform,
  { user, body }: SignedInCall,
  isWanted: boolean,
) {
  requirePrivilege(user, Privileges.allowArchiveForms, "You can't archive forms.");
  const form = requireForm(world, fieldsOf(body)['sent_id'], user);
  // Tested before the state, so that a canceled form gets its own message, and can't be restored
  // either.
  if (form.cancellation) {
    return { status: statusFailure, error: 'This form was canceled, and stays in the archive.' };
  }
  if (form.state !== 'completed') {
    return { status: statusFailure, error: 'Only completed forms can be archived.' };
  }
  // Kept under the user's id, so other people's archives don't change. Restoring sets the time to
  // undefined.
  form.archivedAt[user.id] = isWanted ? nowInSeconds() : undefined;
  sockets.send(user, SocketEvents.formPolling, {});
  return { status: successStatus };
}

function cancel(platform: Platform, user: Person, request: Record<string, unknown>) {
  const form = requireForm(platform.world, request['sent_id'], user);
  // Built before the check, because a refusal reports the same form details as a success.
  const data = {
    form_name: nameOfForm(platform.world, form),
    form_id: String(form.formId),
    sent_id: String(form.id),
    recipient_id: String(form.recipientId),
  };
  const message = whyNotCancelled(platform, user, form);
  if (message) return { success: false, message, data };
  const reason = String(request['cancel_reason'] ?? '');
  // The entry stays in the list with a note of who canceled it, when and why; its state is not
  // touched.
  form.cancellation = { byId: user.id, at: nowInSeconds(), reason };
  announceForm(platform, form);
  return { success: true, data };
}

function whyNotCancelled({ world }: Platform, user: Person, form: FormEntry): string | undefined {
  if (form.cancellation) return 'This form has been canceled already.';
  if (form.state === 'draft') return 'A draft is deleted, not canceled.';
  // The worklist is the one this user sees. A pending form takes somebody outside the patient
  // group with the privilege to cancel; a form in another list depends on the second privilege
  // alone.
  const mayCancel =
    worklistOf(world, form, user) === 'pending'
      ? !isInPatientGroup(user) && user.privileges.includes(Privileges.cancelForms)
      : user.privileges.includes(Privileges.cancelCompletedArchivedForms);
  return mayCancel ? undefined : "You can't cancel this form.";
}
