import type { Area } from '../../area';
import { checkRoutes } from './checks';
import { rowActionRoutes } from './row-actions';
import { sendableRoutes } from './sendable-forms';
import { sendingEvents, sendingRoutes } from './sending';
import { worklistRoutes } from './worklists';

/** The main API's side of the forms: listing and sending them, and following them up. */
export const formCenter: Area = {
  seed: (world) => {
    world.formReminders = [];
    world.scheduledFormReminders = [];
  },
  routes: [
    ...worklistRoutes,
    ...rowActionRoutes,
    ...sendableRoutes,
    ...checkRoutes,
    ...sendingRoutes,
  ],
  events: sendingEvents,
};
