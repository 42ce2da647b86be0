/*
 * Holds the translation keys for each chat tab and decides which tabs a user sees and which one
 * opens first. The key order of tabTexts is the order of the tab bar, because chatTabs filters
 * those keys instead of keeping a list of its own. Moving an entry there moves the tab.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { ChatWithType } from '../../core/constants/chat-enumerations';
import { Privileges } from '../../core/constants/privileges';
import { ChatTab } from './chat-choice';

export interface TabTexts {
  id: string;
  tab: string;
  /** Of the choice field: its label, and what it says while nothing is chosen. */
  label: string;
  prompt: string;
  hint?: string;
  sheetTitle: string;
  /** What a search can find. */
  finds: string;
  loading: string;
  empty: string;
}

/**
 * Common to the two tabs where a patient is picked; each adds its own id, name and loading text.
 */
const patientTexts = {
  label: 'GENERAL.PATIENT',
  prompt: 'TITLES.CHOOSE_PATIENT',
  sheetTitle: 'TITLES.SELECT_PATIENT',
  finds: 'MESSAGES.FINDS_PATIENTS',
  empty: 'MESSAGES.NO_PATIENTS_AVAILABLE',
};

/** In the order of the tab bar. */
export const tabTexts: Readonly<Record<ChatTab, TabTexts>> = {
  patientGroup: {
    ...patientTexts,
    id: 'pdgs-tab',
    tab: 'LABELS.PDGS',
    hint: 'MESSAGES.WHAT_PDGS_ARE',
    loading: 'BUTTONS.LOADING_GROUPS',
  },
  messageGroup: {
    id: 'groups-tab',
    tab: 'LABELS.GROUPS',
    label: 'LABELS.GROUP',
    prompt: 'TITLES.CHOOSE_GROUP',
    sheetTitle: 'TITLES.SELECT_GROUP',
    finds: 'MESSAGES.FINDS_GROUPS',
    loading: 'BUTTONS.LOADING_GROUPS',
    empty: 'MESSAGES.NO_MESSAGE_GROUP_AVAILABLE',
  },
  staff: {
    id: 'staff-tab',
    tab: 'GENERAL.STAFF',
    label: 'GENERAL.STAFF',
    prompt: 'TITLES.CHOOSE_STAFF',
    sheetTitle: 'LABELS.SELECT_STAFF',
    finds: 'MESSAGES.FINDS_STAFF',
    loading: 'BUTTONS.LOADING_CLINICIANS',
    empty: 'MESSAGES.NO_STAFFS_AVAILABLE',
  },
  partner: {
    id: 'partner-tab',
    tab: 'GENERAL.PARTNERS',
    label: 'GENERAL.PARTNERS',
    prompt: 'TITLES.CHOOSE_PARTNERS',
    sheetTitle: 'TITLES.SELECT_PARTNERS',
    finds: 'MESSAGES.FINDS_PARTNERS',
    loading: 'BUTTONS.LOADING_CLINICIANS',
    empty: 'MESSAGES.NO_PARTNERS_AVAILABLE',
  },
  patient: {
    ...patientTexts,
    id: 'patients-tab',
    tab: 'GENERAL.PATIENTS',
    loading: 'BUTTONS.LOADING_PATIENTS',
  },
};

export interface TabRules {
  holds(privilege: Privileges): boolean;
  allowsVirtualPatients: boolean;
  /** The tab that the organisation wants open first. */
  defaultCategory?: string;
}

const { userTypes, patientValue } = AppConstants;

/**
 * Partners have no category here, so a default can't open that tab. A missing or unknown category
 * gives undefined, which chatTabs passes over.
 */
const tabOfCategory = new Map<string | undefined, ChatTab>([
  [patientValue, ChatWithType.PATIENT],
  [userTypes.staff, ChatWithType.STAFF],
  [userTypes.groups, ChatWithType.MESSAGE_GROUP],
  [userTypes.pdg, ChatWithType.PATIENT_GROUP],
]);

/**
 * For example, with the privileges for patients and groups, no virtual patients and the default
 * 'pdg', the shown tabs are messageGroup and patient. The wanted patientGroup is hidden, so the
 * next candidate, patient, opens.
 */
export function chatTabs(rules: TabRules): { shown: ChatTab[]; start: ChatTab } {
  const hasGroups = rules.holds(Privileges.chatWithMessageGroups);
  // The Record type makes the compiler demand a rule for a newly added tab. Staff and partners
  // hang on the same privilege, so they appear or vanish together.
  const isShown: Record<ChatTab, boolean> = {
    patientGroup: hasGroups && rules.allowsVirtualPatients,
    messageGroup: hasGroups,
    staff: rules.holds(Privileges.chatWithClinician),
    partner: rules.holds(Privileges.chatWithClinician),
    patient: rules.holds(Privileges.chatWithPatients),
  };
  const { PATIENT, STAFF, MESSAGE_GROUP } = ChatWithType;
  // The organisation's wish comes first, then a fixed order. PARTNER needs no place in it, since
  // STAFF is shown whenever PARTNER is.
  const preferred = [tabOfCategory.get(rules.defaultCategory), PATIENT, STAFF, MESSAGE_GROUP];
  // With no privilege at all, `shown` is empty and `start` is still STAFF, so a caller can't
  // assume that `start` is among the shown tabs.
  return {
    shown: (Object.keys(tabTexts) as ChatTab[]).filter((tab) => isShown[tab]),
    start: preferred.find((tab) => tab && isShown[tab]) ?? STAFF,
  };
}
