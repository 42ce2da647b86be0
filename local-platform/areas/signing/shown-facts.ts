import { fieldsOf } from '../../server/incoming';
import type { SignedInCall } from '../../server/route';
import type { World } from '../../world/world';
import { requestRecord } from '../documents/request-record';
import type { SignatureRequest } from '../documents/requests';

/** What a prefilled field is made of, where its name doesn't say so. */
const parts: Record<string, string[] | undefined> = {
  flname: ['firstName', 'lastName'],
  lfname: ['firstName', 'lastName'],
  dob: ['dob', 'dateOfBirth'],
};

/** The facts about a patient that a document's own fields show. */
function shownFacts({ fields, prepopulation }: SignatureRequest) {
  const shown = ['id', ...fields.flatMap(({ textFieldActAs: kind }) => parts[kind] ?? kind)];
  const facts = Object.entries(fieldsOf(fieldsOf(prepopulation)['patient']));
  return { patient: Object.fromEntries(facts.filter(([name]) => shown.includes(name))) };
}

/** A link's holder who has given no code learns nothing beside the document. */
export function recordForSigner(
  world: World,
  request: SignatureRequest,
  { session, user }: SignedInCall,
) {
  const record = requestRecord(world, request, user);
  return session.allows
    ? { ...record, prepopulationData: JSON.stringify(shownFacts(request)) }
    : record;
}
