/*
 * Serves the hub's list of patients and the full record of one patient, each from its own GraphQL
 * endpoint. Both join the person in world.people with the chart from patient-charts, and chartOf
 * supplies a blank chart where there is none. The list needs a privilege and holds the patients
 * the user may read; the record depends on readablePatient alone. Nothing here changes the world
 * after seeding.
 */
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Area } from '../../area';
import { gridArguments, gridPage, type GridRequest } from '../../server/grid';
import { Refusal } from '../../server/route';
import { emailOf } from '../../world/mailbox';
import { isInPatientGroup, mayReadPatient, readablePatient } from '../../world/patient-access';
import { isPatient, phoneOf, type AccountState, type Person } from '../../world/people';
import { pictureUrls } from '../../world/pictures';
import { switchOn } from '../../world/settings';
import type { World } from '../../world/world';
import { seedCharts, type PatientChart } from './patient-charts';

/** The list of the patient activity hub, and a patient's record. */
export const patientHub: Area = {
  // The charts have no area of their own, so their seed runs from here. Without it
  // world.patientCharts would be undefined and chartOf would fail.
  seed: (world) => {
    seedCharts(world);
    switchOn(world, ConfigKeys.enableDemographicProfile, ConfigKeys.enableDocumentCenter);
  },
  graphql: [
    {
      endpoint: 'middleware',
      schema: `
        type PatientHubRow {
          id: Int
          patientFirstName: String
          patientLastName: String
          patientMRN: String
          patientEmail: String
          patientPatStat: String
          patientGender: String
          patientDob: String
        }
        type PatientHubRows { data: [PatientHubRow] }
        extend type Query {
          patientExternalInfo(
            sessionId: String!
            crossTenantId: Int
            ${gridArguments}
            rowGroups: [String]
            groupKeys: [String]
            widgetField: [String]
            accessSecurityType: String
            accessSecurityIdentifierType: String
            accessSecurityEsiValue: String
          ): PatientHubRows
        }
      `,
      answers: {
        patientExternalInfo: (request: GridRequest, { user }, { world }) => {
          // Users in the patient group are turned away even if they hold the privilege, so both
          // conditions have to be met.
          if (
            isInPatientGroup(user) ||
            !user.privileges.includes(Privileges.enablePatientActivityHub)
          ) {
            throw new Refusal(403, 'You may not use the patient activity hub.');
          }
          // The filter makes a new array, so sorting it in place leaves the order of world.people
          // alone.
          const patients = world.people
            .filter((one) => isPatient(one) && mayReadPatient(user, one))
            .sort((one, other) => sortName(one).localeCompare(sortName(other)));
          return gridPage(
            patients.map((patient) => toHubRow(world, patient)),
            request,
          );
        },
      },
    },
    {
      endpoint: 'default',
      schema: `
        type PatientEmail { value: String }
        type PatientComment { comment: String }
        type PatientIdentity { IdentityValue: String, guId: String }
        type PatientCustomField { fieldName: String, fieldValue: String }
        type ExternalPatientInfo {
          mobile: String
          patientStatus: String
          patientEmail: String
          patientRefStartDate: String
          patientWorkPhone: String
          patientHomePhone: String
          patientAddress: String
          patientCity: String
          patientSite: String
          patientState: String
          patientZip: String
        }
        type PatientUser {
          id: Int
          displayName: String
          firstName: String
          lastName: String
          dateOfBirth: String
          gender: String
          avatar: String
          mobile: String
          emails: [PatientEmail]
          status: String
          address: String
          city: String
          state: String
          zip: String
          comments: [PatientComment]
          patientIdentity: PatientIdentity
          externalInfo: [ExternalPatientInfo]
          patientCustomFields: [PatientCustomField]
          siteId: String
          password: String
          enableSmsNotifications: Int
          enableEmailNotifications: Int
        }
        extend type SessionTenant { patientUsers(id: Int): [PatientUser] }
      `,
      answers: {
        'SessionTenant.patientUsers': ({ id }: { id?: number }, { user }, { world }) => {
          const patient = readablePatient(world, user, id);
          // An unknown or unreadable patient gives an empty list and no error, unlike the address
          // and document lists, which refuse.
          return patient ? [toPatientUser(world, patient)] : [];
        },
      },
    },
  ],
};

/**
 * Being a Record over AccountState, this fails to compile until a newly added state has its text.
 */
const statusTexts: Record<AccountState, string> = {
  active: 'Active',
  pending: 'Pending',
  disabled: 'Inactive',
  discharged: 'Discharged',
  none: 'Virtual user',
};

/**
 * The last name comes first, so patients sort by family name and those who share one by first
 * name.
 */
const sortName = ({ lastName, firstName }: Person) => `${lastName} ${firstName}`;

/**
 * The fallback holds the id alone and is not added to the world. It lets callers read chart fields
 * without first asking whether there is a chart.
 */
function chartOf(world: World, { id }: Person): PatientChart {
  return world.patientCharts.find(({ patientId }) => patientId === id) ?? { patientId: id };
}

/** These endpoints write a day as its midnight in UTC. */
function birthDateOf({ dateOfBirth }: Person): string | undefined {
  // "03/07/1950" becomes "1950-03-07T00:00:00Z": the month is read first, then the day. The parts
  // are not padded, so dates must be stored with two digits. Text of another shape passes through
  // unchanged, and a missing date stays undefined.
  return dateOfBirth?.replace(/^(\d+)\/(\d+)\/(\d+)$/, '$3-$1-$2T00:00:00Z');
}

/**
 * The status in the outside system wins over that of the account. Patient 61 shows "On service"
 * from the chart, while patient 62, whose chart has no external part, shows the text for the
 * account's state. The gender is cut to its first letter, so "Male" becomes "M".
 */
function toHubRow(world: World, patient: Person) {
  return {
    id: patient.id,
    patientFirstName: patient.firstName,
    patientLastName: patient.lastName,
    patientMRN: patient.mrn,
    patientEmail: emailOf(patient),
    patientPatStat: chartOf(world, patient).external?.patientStatus ?? statusTexts[patient.account],
    patientGender: patient.gender?.charAt(0),
    patientDob: birthDateOf(patient),
  };
}

/**
 * The schema has lists where the world has at most one value, so an email, comment or external
 * record becomes a list of one, or an empty list when it is absent. Custom fields turn from an
 * object into pairs: Allergies: "Penicillin" becomes a fieldName "Allergies" with the fieldValue
 * "Penicillin". Site ids are joined with commas, so 7 and 9 give "7,9".
 */
function toPatientUser(world: World, patient: Person) {
  const chart = chartOf(world, patient);
  // Gives 1 unless the patient has opted out of the channel, then 0. Without a list of opt-outs
  // the answer is 1.
  const wants = (channel: 'email' | 'sms') => Number(!patient.optedOutOf?.includes(channel));
  return {
    id: patient.id,
    displayName: `${patient.firstName} ${patient.lastName}`,
    firstName: patient.firstName,
    lastName: patient.lastName,
    dateOfBirth: birthDateOf(patient),
    gender: patient.gender,
    avatar: patient.avatar ? pictureUrls(world, patient).profileImageUrl : '',
    mobile: phoneOf(patient).mobile,
    emails: emailOf(patient) ? [{ value: emailOf(patient) }] : [],
    status: statusTexts[patient.account],
    address: chart.street,
    city: chart.city,
    state: chart.state,
    zip: patient.zip,
    comments: chart.comment ? [{ comment: chart.comment }] : [],
    patientIdentity: { IdentityValue: patient.mrn, guId: chart.guid },
    externalInfo: chart.external ? [chart.external] : [],
    patientCustomFields: Object.entries(chart.customFields ?? {}).map(
      ([fieldName, fieldValue]) => ({ fieldName, fieldValue }),
    ),
    siteId: patient.siteIds.join(),
    // Only that there is one.
    password: patient.password && '********',
    enableSmsNotifications: wants('sms'),
    enableEmailNotifications: wants('email'),
  };
}
