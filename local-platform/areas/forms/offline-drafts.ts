/*
 * Lets staff fill forms on a phone without a network: one route hands out the blank page to keep
 * on the device, one takes in the answers as a draft, and one tells what became of such drafts.
 * All the drafts land in `world.forms` like others, so they can be opened and submitted online
 * later. The page and the upload both pass `offlineDefinition`, which limits them to staff forms
 * that the user may send.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { OfflineFormStatus } from '../../../src/app/core/constants/enumerations';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { announceForm } from './announcements';
import { readAnswers } from './answers';
import { requireDefinition } from './definitions';
import { addForm } from './entries';
import { emptyAnswers, keepAnswers, newFill, requireRightToFill } from './fills';
import { formPage } from './form-page';

export const offlineDraftRoutes: Route[] = [
  {
    method: 'GET',
    server: 'forms',
    endpoint: ApiEndpoints.offlineForms.replace('{endpoint}', ApiEndpoints.getHtmlForm),
    answer: ({ query, user }, { world }) => {
      const definition = offlineDefinition(world, query['form_id'], user);
      // Only the patient is used, but building the fill also refuses persons, patients and
      // admissions that do not fit. Nothing is stored.
      const { patientId } = newFill(world, definition, user, query);
      const answers = emptyAnswers(definition);
      return formPage(world, { definition, answers, patientId, reader: user, isOffline: true });
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.syncOfflineForm,
    answer: ({ body, user }, platform) => {
      const { world } = platform;
      const sent = fieldsOf(body) as Record<string, string | undefined>;
      const definition = offlineDefinition(world, sent['formId'], user);
      // `formData` is a JSON list such as [{"id": "a", "value": "1"}]. If it is missing or empty,
      // "null" is parsed instead, and the check below refuses it.
      const values = JSON.parse(sent['formData'] || 'null') as
        { id: string; value: unknown }[] | null;
      if (!Array.isArray(values) || !sent['draftId']) throw new Refusal(400, 'Nothing to keep.');
      // A draft that was deleted meanwhile is made again.
      const earlier = world.forms.find(
        ({ id, formId, senderId }) =>
          String(id) === sent['draftId'] && formId === definition.id && senderId === user.id,
      );
      if (earlier && earlier.state !== 'draft') {
        // Reported as an ordinary answer with `success: false`, not as a refusal, and the
        // submitted answers stay untouched.
        return { success: false, data: { message: 'This form has been submitted already.' } };
      }
      // The body takes the place of the page's query here, so it may carry the same parameters. An
      // id that matches no entry leads to a new one, whose own id goes back as `draftID` for the
      // next upload.
      const draft = earlier ?? addForm(world, newFill(world, definition, user, sent));
      const byId = Object.fromEntries(values.map(({ id, value }) => [id, value]));
      // `keepAnswers` replaces what is stored, so the earlier answers are spread in first to keep
      // those that the upload does not touch.
      keepAnswers(world, draft, user, { ...draft.answers, ...readAnswers(definition, byId) });
      draft.signatureLog = sent['eSignatureLogs'];
      announceForm(platform, draft);
      return { success: true, data: { draftID: draft.id, draftuniqueID: draft.id } };
    },
  },
  {
    // What became of forms that phones uploaded as drafts; ids that nobody knows are left out.
    method: 'GET',
    endpoint: ApiEndpoints.getOfflineDraftStatus,
    answer: ({ query, user }, { world }) => ({
      data: (query['draftIds'] ?? '').split(',').flatMap((draftId) => {
        const form = world.forms.find(({ id }) => String(id) === draftId);
        // An unknown id gives undefined here, so it is dropped together with other people's forms.
        // An empty `draftIds` splits into one empty string, matches nothing and gives an empty
        // list.
        if (form?.senderId !== user.id) return [];
        const { DRAFT, SUBMITTED } = OfflineFormStatus;
        // Pending and completed forms both count as submitted.
        return [{ draftId, status: form.state === 'draft' ? DRAFT : SUBMITTED }];
      }),
    }),
  },
];

function offlineDefinition(world: World, id: unknown, user: Person) {
  const definition = requireDefinition(world, id);
  requireRightToFill(definition, user);
  if (definition.facing !== 'staff') throw new Refusal(400, 'Only staff forms work offline.');
  return definition;
}
