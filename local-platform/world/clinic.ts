import { AppConstants } from '../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { zoneName } from './time-zones';

export interface Tenant {
  id: number;
  key: string;
  name: string;
  /** Its IANA name. */
  timeZone: string;
  /** Settings under their `ConfigKeys`; "1" means on. */
  config: Record<string, string>;
}

export interface Site {
  id: number;
  name: string;
  registrationId: string;
  /** Its IANA name. */
  timeZone: string;
  /** Settings that hold for this site in place of the clinic's. */
  config: Record<string, string>;
}

/** Another organisation that the clinic works with. */
export interface PartnerOrganisation {
  id: number;
  name: string;
  isNursingAgency: boolean;
}

const on = '1';
const off = '0';
const eastern = 'America/New_York';

/** A home-infusion clinic on the east coast that uses every area of the app. */
export const demoClinic: Tenant = {
  id: 5,
  key: 'larkfield',
  name: 'Larkfield Home Infusion',
  timeZone: eastern,
  config: {
    app_name: 'Larkfield Care',
    [ConfigKeys.token]: 'reg-larkfield-5',

    [ConfigKeys.enableMsgCenter]: on,
    [ConfigKeys.enableMaskedMsg]: on,
    [ConfigKeys.enableFormCenter]: on,
    [ConfigKeys.enableDocCenter]: on,
    [ConfigKeys.enableEduCenter]: on,
    [ConfigKeys.enableScheduleCenter]: on,
    [ConfigKeys.enableUserCenter]: on,
    [ConfigKeys.enableDeliveryCenter]: on,
    [ConfigKeys.enableMobilePAH]: on,
    [ConfigKeys.enableVideoChat]: on,
    [ConfigKeys.showSupportAndFeedback]: on,
    [ConfigKeys.showElevio]: on,
    [ConfigKeys.elevioStaff]: 'infusion,home-visits',
    [ConfigKeys.enableMultiSite]: on,
    [ConfigKeys.enableMultiAdmissions]: off,
    [ConfigKeys.enableNursingAgencies]: on,
    [ConfigKeys.defaultPatientsWorkflow]: AppConstants.workflowAlternateContact,

    [ConfigKeys.sessionTimeout]: '15',
    [ConfigKeys.sessionTimeoutWarning]: '60',
    [ConfigKeys.tenantTimezoneName]: eastern,
    [ConfigKeys.tenantTimezoneNameValue]: zoneName(eastern),
    [ConfigKeys.workingHour]: on,
    [ConfigKeys.branchWorkingDays]: '1,2,3,4,5',
    [ConfigKeys.branchStartTime]: '8:0',
    [ConfigKeys.branchEndTime]: '18:0',
    [ConfigKeys.chatStartTime]: '8:0',
    [ConfigKeys.chatEndTime]: '20:0',
    [ConfigKeys.newPatientWelcomeMessage]:
      'Welcome to Larkfield. Your care team reads messages every weekday from 8 am to 8 pm.',
  },
};

export const sites: Site[] = [
  { id: 7, name: 'Harbour Street', registrationId: 'LHI-HARBOUR', timeZone: eastern, config: {} },
  {
    id: 9,
    name: 'Eastgate',
    registrationId: 'LHI-EASTGATE',
    timeZone: eastern,
    config: { [ConfigKeys.branchEndTime]: '17:0' },
  },
  // An hour behind the others, so that a time in the wrong zone shows.
  {
    id: 12,
    name: 'Millbrook',
    registrationId: 'LHI-MILLBROOK',
    timeZone: 'America/Chicago',
    config: {},
  },
];

/** Other clinics of the same company, whose patients a search finds too. */
export const linkedBranches: Pick<Tenant, 'id' | 'key' | 'name'>[] = [
  { id: 6, key: 'larkfield-north', name: 'Larkfield North' },
];

export const partnerOrganisations: PartnerOrganisation[] = [
  { id: 301, name: 'Aldermoor Nursing Agency', isNursingAgency: true },
  { id: 302, name: 'Pinewater Specialty Pharmacy', isNursingAgency: false },
];
