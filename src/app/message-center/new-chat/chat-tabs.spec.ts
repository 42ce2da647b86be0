/*
 * Checks which tabs chatTabs shows for the privileges held, and which of them opens first.
 */
import { Privileges } from '../../core/constants/privileges';
import { chatTabs } from './chat-tabs';

const {
  chatWithPatients: patients,
  chatWithClinician: staff,
  chatWithMessageGroups: groups,
} = Privileges;

// Shown tabs are written in tab bar order, separated by spaces. A default category loses when its
// tab is hidden: 'pdg' without virtual patients falls back to 'patient', and 'patient' without its
// privilege to 'staff'.
it.each<[Privileges[], boolean, string | undefined, string, string]>([
  [
    [patients, staff, groups],
    true,
    undefined,
    'patientGroup messageGroup staff partner patient',
    'patient',
  ],
  [[patients, groups], true, 'pdg', 'patientGroup messageGroup patient', 'patientGroup'],
  [[patients, groups], false, 'pdg', 'messageGroup patient', 'patient'],
  [[staff], true, 'patient', 'staff partner', 'staff'],
  [[groups], false, undefined, 'messageGroup', 'messageGroup'],
])(
  'offers tabs for %j (virtual patients: %s, first: %s)',
  (held, allowsVirtualPatients, defaultCategory, shown, start) => {
    const tabs = chatTabs({
      holds: (one) => held.includes(one),
      allowsVirtualPatients,
      defaultCategory,
    });
    expect(tabs).toEqual({ shown: shown.split(' '), start });
  },
);
