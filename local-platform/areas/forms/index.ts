/*
 * Joins the forms area together: it fills its part of a new world with collections, demo forms,
 * settings and staff privileges, and lists the routes that it answers.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Area } from '../../area';
import { grant, switchOn } from '../../world/settings';
import { assetRoutes } from './assets';
import { addDemoForms } from './demo-forms';
import { embedRoutes } from './embed';
import { offlineDraftRoutes } from './offline-drafts';
import { submissionRoutes } from './submissions';

/** The clinic's forms, and the forms server on which they are filled. */
export const forms: Area = {
  seed: (world) => {
    // The area's code takes these collections as present: `addForm` hands `world.forms` straight
    // on, and the ticket routes call `get` and `set` on the map.
    Object.assign(world, {
      formDefinitions: [],
      forms: [],
      formTickets: new Map(),
    });
    addDemoForms(world);
    world.tenant.config[ConfigKeys.formSendMode] = AppConstants.formSendModes.api;
    switchOn(world, ConfigKeys.enableApplessModel);
    grant(
      world,
      'staff',
      Privileges.allowArchiveForms,
      Privileges.cancelForms,
      Privileges.cancelCompletedArchivedForms,
    );
  },
  routes: [...assetRoutes, ...embedRoutes, ...offlineDraftRoutes, ...submissionRoutes],
};
