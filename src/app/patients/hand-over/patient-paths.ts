/**
 * Absolute router paths of the patient pages, for navigations to share.
 */
export const PatientPaths = {
  search: '/user/search-patients',
  searchToAdd: '/user/add/search-patients',
  details: '/user/details',
  alternateContacts: '/user/add/alternate-lists',
} as const;
