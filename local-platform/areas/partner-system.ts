/*
 * Plays the partner's record system as well as the app's side of signing in from it. The partner's
 * page for one patient links to the app's login with the details of the launch; the app then
 * learns from partnerSettings where to authorize, and the approve page leaves a code in
 * world.authCodes. Finally partnerSignIn exchanges that code for a session and looks up the
 * patient and document of the launch again. This works only while launch link and sign-in use the
 * same record numbers and document types.
 */
import { randomUUID } from 'node:crypto';

import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../src/app/core/constants/app-constants';
import type { UserData } from '../../src/app/core/state/user-data';
import type { Area } from '../area';
import { choicePage, redirect } from '../server/choice-page';
import { fieldsOf } from '../server/incoming';
import { Refusal, type Call } from '../server/route';
import { emailOf } from '../world/mailbox';
import { displayName, userRecord } from '../world/user-record';
import type { Person } from '../world/people';
import type { World } from '../world/world';
import { pathOf } from './documents/folders';
import { findDefinition } from './forms/definitions';

/** Another system's record of a patient, from which its user opens the app. */
export const partnerSystem: Area = {
  routes: [
    {
      method: 'GET',
      server: 'partner',
      endpoint: '',
      open: true,
      answer: (_call, { world }) => {
        // The page shows the first person of the patient group, so the world needs at least one
        // patient.
        const [patient] = world.people.filter(({ group }) => group === AppConstants.patientGroupId);
        const { name } = world.partnerSystem;
        return choicePage(name, `${displayName(patient)}, ${recordNumber(patient)}`, [
          ...documentTypesOf(world).map((type) => ({
            label: `Send a ${type.name.toLowerCase()}`,
            url: launchLink(world, patient, {
              type: 'documentCategories',
              documentCategoryId: String(type.id),
            }),
          })),
          ...world.formDefinitions
            .filter(({ facing }) => facing === 'staff')
            .map((form) => ({
              label: `Fill in ${form.name}`,
              url: launchLink(world, patient, { type: 'Forms', formId: String(form.id) }),
            })),
        ]);
      },
    },
    {
      method: 'GET',
      server: 'partner',
      endpoint: 'authorize',
      open: true,
      answer: ({ query }, { world }) => {
        const { clientId, name, userId } = world.partnerSystem;
        if (query['client_id'] !== clientId || query['response_type'] !== 'code') {
          throw new Refusal(400, `${name} does not know who asks.`);
        }
        // The link is relative and leads from authorize to approve beside it. It carries the whole
        // query along, because approve needs the redirect address and the state from it.
        return choicePage(name, 'Vorabel wants to know who you are.', [
          {
            label: `Continue as ${displayName(world.person(userId))}`,
            url: `approve?${new URLSearchParams(query)}`,
          },
        ]);
      },
    },
    {
      method: 'GET',
      server: 'partner',
      endpoint: 'approve',
      open: true,
      answer: ({ query }, { world }) => {
        const { redirect_uri: redirectUri, state } = query;
        const code = randomUUID();
        // The code stands for the configured user of the partner system, whom partnerSignIn later
        // reads from this entry.
        world.authCodes.set(code, { personId: world.partnerSystem.userId, redirectUri });
        // It adds to the address as it stands, which the app has prepared for that.
        return redirect(`${redirectUri}code=${code}&state=${encodeURIComponent(state)}`);
      },
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.getFormTypeById,
      answer: ({ body }, { world }) => {
        // A form for staff gets the type staffFacing. An unknown id is answered with the status
        // missing and not with an error.
        const form = findDefinition(world, fieldsOf(body)['formId']);
        return form
          ? {
              status: form.isActive ? 'active' : 'inactive',
              type: `${form.facing}Facing`,
              form_name: form.name,
            }
          : { status: 'missing' };
      },
    },
  ],
};

/** What the app needs to know to have the partner authenticate its user. */
export function partnerSettings({ partnerSystem: partner, links }: World, call: Call): unknown {
  if (fieldsOf(call.body)['externalId'] !== partner.externalId) {
    return { status: 0, message: 'We do not work with this system.' };
  }
  return {
    status: 1,
    data: {
      harbrook_authorize: links.to('partner', 'authorize'),
      harbrook_clientId: partner.clientId,
      harbrook_scope: 'openid',
    },
  };
}

/** Signs in whom the partner has authenticated, and tells what the launch is about. */
export function partnerSignIn(
  world: World,
  { body }: Call,
  openSession: (person: Person) => string,
): Partial<UserData> {
  const fields = fieldsOf(body);
  // Refusals are returned as ordinary answers with userStatus 0, not thrown.
  const refusal = (message: string) => ({ userStatus: 0, message });
  const authCode = world.authCodes.get(String(fields['code']));
  // The code is deleted before anything else is checked, so it works once even if the sign-in
  // fails afterwards, for example over an unknown record number.
  world.authCodes.delete(String(fields['code']));
  if (!authCode) return refusal('Northgate does not know this user.');
  const patient = world.people.find((person) => recordNumber(person) === fields['patientMrn']);
  if (!patient) return refusal('We have no patient with this record number.');

  // A document launch is marked by the text 1 here, not by the word documentCategories that the
  // launch link carries.
  const isDocument = fields['type'] === '1';
  const documentType = documentTypesOf(world).find(({ id }) => String(id) === fields['categoryId']);
  // The partner's files lie in a folder named by its externalId. Without a document type this may
  // match a file that has none, but the result is used only for document launches, which by then
  // have been refused for lack of a type.
  const file = world.folderFiles.find(
    ({ folder, typeId }) =>
      folder === world.partnerSystem.externalId && typeId === documentType?.id,
  );
  if (isDocument && !documentType) return refusal('We have no such kind of document.');
  const person = world.person(authCode.personId);
  // The session is opened only here, after the last refusal, so a failed launch leaves none
  // behind. The userStatus has to follow the spread to win over one from the user record. For
  // other launches isDocument is false, and spreading false adds nothing.
  return {
    ...userRecord(world, person, openSession(person)),
    userStatus: '1',
    patientDetails: {
      id: patient.id,
      guid: `patient-${patient.id}`,
      mrn: recordNumber(patient),
      displayName: displayName(patient),
      firstName: patient.firstName,
      lastName: patient.lastName,
      dob: patient.dateOfBirth ?? '',
      gender: '',
      mobile: patient.mobile ?? '',
      email: emailOf(patient),
    },
    ...(isDocument && {
      fileDetails: file && { name: file.name, folder: pathOf(file) },
      documentTypeDetails: documentType,
    }),
  };
}

/**
 * The partner's page and the sign-in share this list, so a type that the page offers is also
 * accepted.
 */
function documentTypesOf({ requestTypes, partnerSystem }: World) {
  return requestTypes.filter(({ id }) => partnerSystem.documentTypeIds.includes(id));
}

/** A patient's number in the partner's records. */
function recordNumber({ id }: Pick<Person, 'id'>): string {
  // The patient with the id 12 has the number NG-12. Sign-in finds the patient by building this
  // text for each person and comparing, so a change here affects both directions.
  return `NG-${id}`;
}

/** The link by which the partner opens the app. */
function launchLink(
  { partnerSystem: { externalId }, links }: World,
  patient: Pick<Person, 'id'>,
  what: Record<string, string>,
): string {
  // The callback address without a path is the partner's page for the patient, where the launch
  // began.
  return links.to('app', 'login', {
    clientId: externalId,
    patientMRN: recordNumber(patient),
    ...what,
    callbackUrl: links.to('partner'),
  });
}
