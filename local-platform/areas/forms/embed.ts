/*
 * Serves the page on which a form is filled and takes back what that page sends. A call with a
 * session first has the caller's rights checked and gets a random ticket; the open GET and POST
 * routes then find session, form and entry through that ticket in `world.formTickets`. The GET
 * notes in the ticket what it showed and what was stored, and the POST compares with those notes,
 * so that two people can work on one draft. A new fill becomes an entry at its first accepted
 * save, and from then on the ticket points to it.
 */
import { randomUUID } from 'node:crypto';

import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import { fieldsOf } from '../../server/incoming';
import { Answer, Refusal, type Call, type Route } from '../../server/route';
import { requireAllowed, type Session } from '../../server/sessions';
import type { World } from '../../world/world';
import { announceForm } from './announcements';
import { findErrors, readAnswers } from './answers';
import { requireDefinition, type FormDefinition } from './definitions';
import { addForm, mayFill, requireForm, type Answers, type FormEntry } from './entries';
import { emptyAnswers, keepAnswers, newFill, previousAnswers, requireRightToFill } from './fills';
import { formPage } from './form-page';
import { handOver, isHandOver, submit, type Tell } from './submitting';

/** Opens one form to one session. It stands in the page's address, where no session token may. */
export interface FormTicket {
  session: Session;
  formId: number;
  /** Of `world.forms`; a new fill gets it when it is first saved. */
  entryId?: number;
  /** What stands in the page. */
  shown?: Answers;
  /** What was stored when it was opened, until it is saved. */
  storedBefore?: Answers;
}

declare module '../../world/world' {
  interface World {
    formTickets: Map<string, FormTicket>;
  }
}

const goneMeanwhile =
  'This form was submitted or deleted since you opened it, so nothing was saved here.';

export const embedRoutes: Route[] = [
  {
    method: 'POST',
    server: 'forms',
    endpoint: ApiEndpoints.machformAuthentication,
    answer: ({ body, session, user }, { world }) => {
      const { formId, sentId } = fieldsOf(body);
      const definition = requireDefinition(world, formId);
      const entry = sentId ? requireForm(world, sentId, user) : undefined;
      if (!entry) requireRightToFill(definition, user);
      else if (entry.formId !== definition.id) throw new Refusal(404, 'We have no such form.');
      const ticket = randomUUID();
      // For a new fill `entryId` stays undefined, so somebody who opens the page and leaves it
      // adds nothing to `world.forms`.
      world.formTickets.set(ticket, { session, formId: definition.id, entryId: entry?.id });
      return { ticket };
    },
  },
  {
    method: 'GET',
    server: 'forms',
    endpoint: ApiEndpoints.embed,
    open: true,
    answer: ({ query }, { world }) => {
      const { ticket, definition, user, entry } = admit(world, query);
      requireAllowedFill(ticket);
      const fill = entry ?? newFill(world, definition, user, query);
      // Only the recipient's own visit counts as reading; a sender or colleague who looks in
      // leaves the mark as it was.
      if (entry?.recipientId === user.id) entry.isRead = true;
      // Once answers were kept, they are shown as they are. Until then the patient's last
      // submitted form of this kind may fill the page.
      const kept = entry?.submissionId
        ? entry.answers
        : previousAnswers(world, definition, fill.patientId);
      const isCleared = query['clearForm'] === AppConstants.clearFormTrueValue;
      // Later spreads win: defaults first, kept answers over them. When the form is to be cleared,
      // `false` is spread, which adds nothing, and the stored answers stay untouched until the
      // next save.
      const answers = { ...emptyAnswers(definition), ...(!isCleared && kept) };
      // The two differ when the page was cleared or filled from an earlier form, and `withOthers`
      // needs both to tell a colleague's change from that.
      Object.assign(ticket, { shown: answers, storedBefore: { ...entry?.answers } });
      return formPage(world, {
        definition,
        answers,
        patientId: fill.patientId,
        reader: user,
        isHandOver: isHandOver(fill),
      });
    },
  },
  { method: 'POST', server: 'forms', endpoint: ApiEndpoints.embed, open: true, answer: receive },
];

function admit(world: World, query: Call['query']) {
  const ticket = world.formTickets.get(query['ticket']);
  // The form id in the address has to match the ticket: one made for form 503 is refused with
  // `id=504`. Ending the session also ends the pages opened from it.
  if (!ticket || ticket.session.ended || ticket.formId !== Number(query['id'])) {
    throw new Refusal(401, 'This page has expired. Please open the form again.');
  }
  // The entry is looked up anew for each request, so one deleted or moved out of the user's sight
  // since the page was opened is noticed here.
  const { entryId } = ticket;
  const { user } = ticket.session;
  return {
    ticket,
    user,
    definition: requireDefinition(world, ticket.formId),
    entry: entryId ? requireForm(world, entryId, user, goneMeanwhile) : undefined,
  };
}

/**
 * The embed routes are open, so the session's permission is asked here, under the endpoint that
 * issues tickets.
 */
function requireAllowedFill({ session, entryId }: FormTicket): void {
  requireAllowed(session, ApiEndpoints.machformAuthentication, { sentId: entryId });
}

function receive(call: Call, platform: Platform): unknown {
  const { world } = platform;
  const { ticket, user, definition, entry } = admit(world, call.query);
  // This comes before `mayFill`, which is false for a cancelled form too and would give the less
  // exact reason.
  if (entry?.cancellation) throw new Refusal(409, 'This form has been canceled.');
  if (entry && !mayFill(world, entry, user)) {
    throw new Refusal(403, 'This form is not yours to fill in, or it is complete already.');
  }
  // Not before: a link allows nothing for such a form, and its holder is to read why.
  requireAllowedFill(ticket);
  const fill = entry ?? newFill(world, definition, user, call.query);
  const sent = fieldsOf(call.body);
  const isDraft = sent['action'] === 'draft';
  const shown = {
    ...readAnswers(definition, sent),
    ...storeUploads(world, definition, call, user.id, entry),
  };
  const answers = withOthers(shown, ticket, entry);
  // The others read a submitted form, so what is saved over it has to be as complete.
  const isChecked = !isDraft || entry?.submittedAt;
  const errors = isChecked ? findErrors(definition, answers, !isHandOver(fill)) : {};
  if (Object.keys(errors).length > 0) {
    return new Answer(422, { errors, message: 'Please look at the marked fields.' });
  }

  const form = entry ?? addForm(world, fill);
  // With the id in the ticket, a second save from the same page updates this entry instead of
  // adding another. `shown` is what the page sent, not the merged answers, because the page still
  // displays the former. Without `storedBefore`, fields left unchanged from now on take the stored
  // value.
  Object.assign(ticket, { entryId: form.id, shown, storedBefore: undefined });
  keepAnswers(world, form, user, answers);
  const tell = tellViewer(platform, ticket.session, call.query['clientId']);
  if (!isDraft) return (isHandOver(form) ? handOver : submit)(platform, form, tell);
  tell(SocketEvents.saveAsDraft, {});
  // Saving over a form that was submitted already leaves it pending, and no draft is announced
  // then.
  if (form.state === 'draft') announceForm(platform, form);
  return {};
}

/** Staff share drafts: what the page has not changed is as somebody else may have left it since. */
function withOthers(answers: Answers, ticket: FormTicket, entry?: FormEntry): Answers {
  const latest = (id: string, value: string) => {
    const stored = entry?.answers[id];
    // Say "A" was shown and stored, and a colleague has since stored "B". If the page sends "A",
    // it changed nothing and "B" stays; if it sends "C", "C" wins. The second test covers a
    // cleared page: it sends the blank it was shown, the store has not moved, so the blank counts.
    const isOwn = value !== ticket.shown?.[id] || stored === ticket.storedBefore?.[id];
    return isOwn ? value : (stored ?? value);
  };
  return Object.fromEntries(Object.entries(answers).map(([id, value]) => [id, latest(id, value)]));
}

/** A file field without an upload says whether the page still shows the file that it had. */
function storeUploads(
  world: World,
  { fields }: FormDefinition,
  { body, files }: Call,
  ownerId: number,
  entry?: FormEntry,
): Answers {
  const nameOf = (id: string) => {
    const upload = files.find(({ field }) => field === id);
    // The page's value serves only as a yes or no: if it is set, the stored file name stays,
    // otherwise the field becomes empty.
    if (!upload) return (fieldsOf(body)[id] && entry?.answers[id]) || '';
    const { name: fileName, type: contentType, bytes: content } = upload;
    return world.files.put({ fileName, contentType, content, ownerId }).name;
  };
  return Object.fromEntries(
    fields.filter(({ type }) => type === 'file').map(({ id }) => [id, String(nameOf(id))]),
  );
}

/** A client that has reconnected since it opened the page has another id. */
function tellViewer({ sockets }: Platform, session: Session, clientId: string | undefined): Tell {
  const clients = sockets.clientsOf(session);
  const named = clients.filter(({ id }) => id === clientId);
  // If the named client is no longer connected, the event goes to all clients of the session
  // instead of being lost.
  return (event, ...args) =>
    (named.length > 0 ? named : clients).forEach((client) => client.send(event, ...args));
}
