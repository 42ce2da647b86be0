/**
 * Derives the absolute paths of the booking's steps from one start.
 */
const start = '/appointment-booking';

export const bookingPaths = {
  start,
  slots: `${start}/visit`,
  summary: `${start}/visit-summary`,
  success: `${start}/visit-success`,
} as const;
