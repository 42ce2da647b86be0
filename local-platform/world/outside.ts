/** An organisation's own sign-in, for everybody whose mail address ends in its domain. */
export interface IdentityProvider {
  domain: string;
  name: string;
  /** By this id it knows the app. */
  clientId: string;
  /** Its people sign in to the learning platform on the way. */
  hasLearningPlatform?: boolean;
}

/** Another system whose users open the app for one of their patients. */
export interface PartnerSystem {
  name: string;
  /** By this id the clinic's servers know it. */
  externalId: string;
  /** By this id it knows the app. */
  clientId: string;
  /** The person who uses it. */
  userId: number;
  /** Of `world.requestTypes`: what its users can send. */
  documentTypeIds: number[];
}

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
  documentTypeIds: [41],
};
