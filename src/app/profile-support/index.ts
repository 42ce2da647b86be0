/**
 * Imports the profile module on the first call; later calls get the same module.
 */
export const loadProfilePageModule = () =>
  import('./profile/profile-page-module').then((m) => m.ProfilePageModule);
