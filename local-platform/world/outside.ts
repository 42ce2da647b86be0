import { AppConstants } from '../../src/app/core/constants/app-constants';
import type { FormType, IdentityProvider, PartnerSystem } from './records';

/** Where people sign in whose organisation does not leave that to the clinic. */
export const demoIdentityProviders: IdentityProvider[] = [
  { domain: 'pinewater.test', name: 'Pinewater', clientId: 'vorabel-at-pinewater' },
];

/** The hospital's health records. Who works there has an account here under the same name. */
export const demoPartnerSystem: PartnerSystem = {
  name: 'Northgate Records',
  externalId: 'northgate',
  clientId: 'vorabel-at-northgate',
  userId: 34,
  documentTypes: [{ id: 41, name: 'Physician order' }],
};

export const demoFormTypes: FormType[] = [
  { id: 501, name: 'Weekly symptom check', type: AppConstants.staffFacing, isActive: true },
  { id: 502, name: 'Symptom check of 2019', type: AppConstants.staffFacing, isActive: false },
];
