/*
 * Keeps patients' postal details in the world, lists them through GraphQL and lets a POST route
 * update or delete one. Both ways in look up the patient with readablePatient, so an address is
 * reached through a patient the user may read. The seed replaces the whole list and builds it from
 * world.people, so the people must be in the world first. The stored objects are shared: an update
 * writes into them in place, while a delete swaps the list for a shorter one.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { Area } from '../../area';
import { gridArguments, gridPage, type GridRequest } from '../../server/grid';
import { fieldsOf, textOf } from '../../server/incoming';
import { Refusal, type SignedInCall } from '../../server/route';
import { added } from '../../world/builders';
import { isInPatientGroup, readablePatient } from '../../world/patient-access';
import { isPatient, type Person } from '../../world/people';
import type { World } from '../../world/world';

/**
 * The record type, the GraphQL schema and the update are built from this one tuple, so a name
 * added here reaches all three. The defaults in addAddress must then gain it too.
 */
const lines = ['line1', 'line2', 'city', 'district', 'state', 'country', 'zipCode'] as const;

export interface PatientAddress extends Record<(typeof lines)[number], string> {
  id: number;
  patientId: number;
  /** Without one, the address holds for all of the patient's admissions. */
  admissionId?: string;
  type: string;
  category: number;
}

declare module '../../world/world' {
  interface World {
    patientAddresses: PatientAddress[];
  }
}

/**
 * The keys are typed unknown so that a raw value from a request body can be looked up directly.
 * The numbers start at 1, which lets change treat a falsy result as an unknown type.
 */
const categories = new Map<unknown, number>([
  [AppConstants.addressType.shipping, 1],
  [AppConstants.addressType.home, 2],
  [AppConstants.addressType.main, 3],
  [AppConstants.addressType.others, 4],
]);

/**
 * The given fields are spread last and so win over the defaults. A new id is drawn from the world
 * just when none is given, so seeded ids leave the counter alone.
 */
function addAddress(world: World, patient: Person, fields: Partial<PatientAddress> = {}) {
  return added(world.patientAddresses, {
    id: fields.id ?? world.nextId(),
    patientId: patient.id,
    type: 'physical',
    category: 2,
    line1: `${patient.id} Orchard Street`,
    line2: '',
    city: 'Larkfield',
    district: '',
    state: 'NY',
    country: 'USA',
    zipCode: patient.zip ?? '',
    ...fields,
  });
}

function seed(world: World): void {
  world.patientAddresses = [];
  for (const patient of world.people.filter(isPatient)) {
    // For other patients the lookup gives undefined, and spreading that adds nothing, so the
    // default street stays: a patient 64 gets address 7064 at "64 Orchard Street".
    const street = { 61: '18 Alder Lane', 62: '402 Quarry Road' }[patient.id];
    addAddress(world, patient, { id: 7000 + patient.id, ...(street && { line1: street }) });
  }
  addAddress(world, world.person(61), {
    id: 7500,
    admissionId: 'adm-61-2',
    type: 'postal',
    category: 1,
    line1: '5 Chandler Court',
    line2: 'c/o Santos, second floor',
  });
}

/** The main API tells how a change went in the body of its answer. */
function change({ body, user }: SignedInCall, world: World) {
  const fields = fieldsOf(body);
  const refuse = (status: number, statusMessage: string) => ({ status, statusMessage });
  const confirm = (statusMessage: string) => ({
    status: AppConstants.apiStatusCode,
    statusMessage,
  });
  if (isInPatientGroup(user)) return refuse(403, 'Please ask your care team to change an address.');
  // Number accepts the id as a number or as numeric text. A missing id becomes NaN, which equals
  // nothing, and ends in the 404 below.
  const address = world.patientAddresses.find(({ id }) => id === Number(fields['id']));
  // An unknown address and one of an unreadable patient get the same answer, so the reply does not
  // tell which ids exist.
  if (!address || !readablePatient(world, user, address.patientId)) {
    return refuse(404, 'This address no longer exists.');
  }
  // Deleting comes before the checks on userId and category, because a delete request needs
  // neither.
  if (fields['action'] === 'delete') {
    world.patientAddresses = world.patientAddresses.filter((one) => one !== address);
    return confirm('The address was removed.');
  }
  // An update must name the patient the address already has, so it cannot be saved from another
  // patient's page. A missing userId is NaN here and is refused as well.
  if (Number(fields['userId']) !== address.patientId) {
    return refuse(409, 'This address belongs to another patient.');
  }
  const category = categories.get(fields['category']);
  // This is the last check before the first write, so a refused update leaves the address as it
  // was.
  if (fields['action'] !== 'update' || !category || !textOf(fields['line1'])) {
    return refuse(400, 'An address needs a type and a first line.');
  }
  address.category = category;
  // The text fields are overwritten together, so a client has to send the full address and not
  // just what changed. The id, patient and admission stay as they are.
  for (const name of [...lines, 'type'] as const) address[name] = textOf(fields[name]);
  return confirm('The address was updated.');
}

export const patientAddresses: Area = {
  seed,
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.deleteUpdatePatientAddress,
      answer: (call, { world }) => change(call, world),
    },
  ],
  graphql: [
    {
      endpoint: 'default',
      schema: `
        type PatientAddress {
          id: Int
          type: String
          category: Int
          ${lines.map((name) => `${name}: String`).join(' ')}
        }
        type PatientAddresses { data: [PatientAddress] }
        extend type SessionTenant {
          patientExternalAddress(
            admissionId: String
            patientId: Int
            tenantId: Int
            ${gridArguments}
          ): PatientAddresses
        }
      `,
      answers: {
        'SessionTenant.patientExternalAddress': (
          request: GridRequest & { patientId?: number; admissionId?: string },
          { user },
          { world },
        ) => {
          const patient = readablePatient(world, user, request.patientId);
          if (!patient) throw new Refusal(403, "You may not see this patient's addresses.");
          // With the seeded data, asking for adm-61-2 gives addresses 7061 and 7500, asking for
          // adm-61-1 gives 7061 alone, and asking without an admission gives both.
          const isOfAdmission = ({ admissionId }: PatientAddress) =>
            !request.admissionId || !admissionId || admissionId === request.admissionId;
          const rows = world.patientAddresses.filter(
            (address) => address.patientId === patient.id && isOfAdmission(address),
          );
          return gridPage(rows, request);
        },
      },
    },
  ],
};
