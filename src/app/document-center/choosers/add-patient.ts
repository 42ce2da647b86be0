import { AddVirtualPatientComponent } from '../../form-center';
import { type ChooserModals, chooserIds } from './chooser-modals';
import type { PersonChoice } from './chooser.records';

/** The patient who was found or created is the result's `recipient`. */
export function openAddPatient(modals: ChooserModals): Promise<PersonChoice | undefined> {
  return modals.open(chooserIds.addPatient, 'BUTTONS.ADD_PATIENT', AddVirtualPatientComponent, {
    page: 'docCenter',
  });
}
