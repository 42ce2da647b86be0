/*
 * Moves a form on when somebody sends its page: handOver passes a draft to its recipient, and
 * submit takes in the finished answers. Both change the entry first, then send mail, then tell the
 * viewer through the given function, and announce the form last. What they return is the answer
 * for the page itself, while the events are for the app around it. isHandOver tells the two cases
 * apart.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import type { SocketClient } from '../../server/sockets';
import { nowInSeconds } from '../../world/clock';
import { hasAccount } from '../../world/people';
import { announceForm, mailCompletedCopies, mailFormLink } from './announcements';
import { requireDefinition } from './definitions';
import type { FormEntry } from './entries';

/** Sends an event to the app whose viewer shows the page. */
export type Tell = SocketClient['send'];

/** Staff have filled in their part of a form that is somebody else's to complete. */
export function isHandOver({ state, senderId, recipientId }: Partial<FormEntry>): boolean {
  // A draft whose sender is also its recipient is nobody else's to complete, so it gives false, as
  // does an entry without a state.
  return state === 'draft' && senderId !== recipientId;
}

export function handOver(platform: Platform, form: FormEntry, tell: Tell): { message: string } {
  const { world } = platform;
  form.state = 'pending';
  form.sentAt = nowInSeconds();
  // Once true, this stays true, even if the recipient has an account by now. Those without an
  // account get the form by a mailed link.
  form.isAppless ||= !hasAccount(world.person(form.recipientId));
  if (form.isAppless) mailFormLink(world, form);

  tell(SocketEvents.submissionId, { data: form.submissionId });
  // Only this send mode gets the second event, which names the recipient and the id of the sent
  // form.
  if (world.tenant.config[ConfigKeys.formSendMode] === AppConstants.formSendModes.api) {
    const result = { send_to: [form.recipientId], sentId: form.id };
    tell(SocketEvents.sendrecpResponse, {
      formData: { ...result, status: AppConstants.statusSuccess },
    });
  }
  announceForm(platform, form);
  return { message: 'The form is on its way.' };
}

export function submit(
  platform: Platform,
  form: FormEntry,
  tell: Tell,
): { message: string; isEdit: boolean } {
  const { world, sockets } = platform;
  const { id, name, allowsEdit, successMessage } = requireDefinition(world, form.formId);
  // Must be read before submittedAt is set below, or a first submission would pass for an edit.
  const isEdit = !!form.submittedAt;
  // A draft was never sent, so submitting counts as sending it. A pending form keeps the time it
  // was sent.
  if (form.state === 'draft') form.sentAt = nowInSeconds();
  // A form that allows edits stays pending after it is submitted, so submittedAt and not the state
  // shows that answers have come in.
  form.state = allowsEdit ? 'pending' : 'completed';
  form.submittedAt = nowInSeconds();
  mailCompletedCopies(world, form);

  const formData = {
    submissionId: form.submissionId,
    form_id: id,
    from_id: id,
    formName: name,
    form_Success_message: successMessage,
    action: isEdit ? AppConstants.edit : AppConstants.submit,
  };
  // A viewer leaves at the first of the two, and a partner's records its activity from the data.
  const events = [SocketEvents.activityTrack, SocketEvents.submittedData];
  (form.partnerData ? events.reverse() : events).forEach((event) => tell(event, { formData }));
  if (allowsEdit) {
    // The set keeps somebody who is both sender and recipient from being told twice.
    for (const personId of new Set([form.senderId, form.recipientId])) {
      sockets.send(world.person(personId), SocketEvents.formAllowEditPolling);
    }
  }
  announceForm(platform, form);
  return { message: successMessage, isEdit };
}
