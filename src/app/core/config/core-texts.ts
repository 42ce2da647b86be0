/**
 * The texts of `ConfigValues.messages` that sign-in and core show. They stand apart so that the first
 * screen does not wait for the others.
 */
export const coreTexts = {
  pendingAccountActivation: 'Please contact administrator to activate this account.',
  dischargedUser: 'User has been discharged',
  yourMessageIsGettingReviewed: 'Your message is getting reviewed',
} as const;
