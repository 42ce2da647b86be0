/*
 * Adds a list of charts to the world and fills it for three patients, each with a different amount
 * of detail. Everything but the patient's id is optional, so readers have to cope with absent
 * fields and with patients who have no chart. Seeding starts from an empty list, so a second run
 * does not double the charts, and it looks people up by id, so they must exist first.
 */
import type { ExternalPatientInfo } from '../../../src/app/patients/shared/patient-record';
import { added } from '../../world/builders';
import { daysAgo } from '../../world/clock';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';

/** What the clinic knows of a patient beyond their account; many patients have none. */
export interface PatientChart {
  patientId: number;
  street?: string;
  city?: string;
  state?: string;
  comment?: string;
  /** The patient's id in the outside patient system, and what that system holds. */
  guid?: string;
  external?: ExternalPatientInfo;
  customFields?: Record<string, string>;
}

declare module '../../world/world' {
  interface World {
    patientCharts: PatientChart[];
  }
}

/**
 * No defaults are filled in beyond the id: what a caller leaves out stays absent.
 */
function addChart(world: World, patient: Person, fields: Partial<PatientChart> = {}) {
  return added(world.patientCharts, { patientId: patient.id, ...fields });
}

export function seedCharts(world: World): void {
  world.patientCharts = [];
  // The start date is multiplied by 1000 because daysAgo counts in seconds and Date in
  // milliseconds.
  addChart(world, world.person(61), {
    street: '18 Alder Lane',
    city: 'Larkfield',
    state: 'NY',
    comment: 'Prefers visits in the morning.',
    guid: 'c41f7a52-0061',
    external: {
      patientStatus: 'On service',
      patientEmail: world.person(61).username,
      patientRefStartDate: new Date(daysAgo(74) * 1000).toISOString(),
      patientHomePhone: '212-555-0109',
      patientSite: 'Harbour Street, team A',
    },
    customFields: { 'Preferred language': 'Portuguese', Allergies: 'Penicillin' },
  });
  addChart(world, world.person(62), {
    street: '402 Quarry Road',
    city: 'Eastgate',
    state: 'NY',
    comment: 'Hard of hearing: ring twice.',
  });
  addChart(world, world.person(104), { customFields: { 'Access device': 'PICC line, left arm' } });
}
