import { RecordStatus } from '../../../src/app/core/constants/enumerations';
import { added } from '../../world/builders';
import { dayText, daysAgo } from '../../world/clock';
import { demoAccounts, isPatient, type Person } from '../../world/people';
import type { World } from '../../world/world';

/** One stay of a patient in care. */
export interface Admission {
  id: string;
  patientId: number;
  siteId: number;
  name: string;
  lineOfService: string;
  /** As the outside system words it. */
  status: string;
  recordStatus: RecordStatus;
  /** Days, such as "2026-12-26"; the end is empty while the admission lasts. */
  startDate: string;
  endDate: string;
  externalId: string;
  mrn: string;
  /** Of the admission's patient discussion group. */
  allowsSeveralThreads: boolean;
  isGroupPublic: boolean;
}

declare module '../../world/world' {
  interface World {
    admissions: Admission[];
  }
}

export function addAdmission(
  world: World,
  patient: Person,
  fields: Partial<Admission> = {},
): Admission {
  const { lineOfService = 'Home infusion', startDate = dayText(daysAgo(14)) } = fields;
  const { id = `adm-${world.nextId()}` } = fields;
  const [year, month, day] = startDate.split('-');
  return added(world.admissions, {
    id,
    patientId: patient.id,
    siteId: patient.siteIds[0],
    name: `${lineOfService} ${month}/${day}/${year}`,
    lineOfService,
    status: 'Active',
    recordStatus: RecordStatus.ACTIVE,
    startDate,
    endDate: '',
    externalId: `EXT-${id.slice(4)}`,
    mrn: `A-${id.slice(4)}`,
    allowsSeveralThreads: false,
    isGroupPublic: true,
    ...fields,
  });
}

const linesOfService = ['Home infusion', 'Specialty pharmacy', 'Enteral nutrition', 'Nursing'];

/**
 * Every patient is in care once. Maria Santos has a second admission, and the first patient of two
 * sites a history of several pages. Ids are "adm-PATIENT-NUMBER", the newest first.
 */
export function seedAdmissions(world: World): void {
  world.admissions = [];
  const patients = world.people.filter((one) => isPatient(one) && one.siteIds.length > 0);
  const longInCare = patients.find(({ siteIds }) => siteIds.length > 1);
  for (const patient of patients) {
    const count = patient === longInCare ? 28 : patient.id === demoAccounts.patient ? 2 : 1;
    for (let age = 0; age < count; age++) {
      const began = 14 + age * 60;
      const isOver = age > 1 || patient.account === 'discharged';
      addAdmission(world, patient, {
        id: `adm-${patient.id}-${age + 1}`,
        siteId: patient.siteIds[age % patient.siteIds.length],
        lineOfService: linesOfService[age % linesOfService.length],
        startDate: dayText(daysAgo(began)),
        // George's discussion group is the demo's one with topics.
        allowsSeveralThreads: patient.id === 62,
        ...(isOver && {
          status: 'Discharged',
          recordStatus: RecordStatus.INACTIVE,
          endDate: dayText(daysAgo(began - 10)),
        }),
      });
    }
  }
}
