export const PatientPaths = {
  details: '/user/details',
  alternateContacts: '/user/add/alternate-lists',
} as const;
