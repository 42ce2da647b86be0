/*
 * Joins the routes and the GraphQL part of the link features into one area, whose seed gives a
 * world its own empty maps and lists. Sessions, codes and history are kept there, so two worlds
 * share none of them.
 */
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { Area } from '../../area';
import { switchOn } from '../../world/settings';
import { consentRoutes } from './consent';
import { downloadRoutes } from './downloads';
import { historyGraphql, historyRoutes } from './history';
import { identityRoutes } from './identity';
import { tokenChecks } from './token-checks';

/** What people open from a link in a mail or text message, without signing in. */
export const links: Area = {
  seed: (world) => {
    world.homeLinks = new Map();
    world.linkSessions = new Map();
    world.rememberedUntil = new Map();
    world.wrongGuesses = new Map();
    world.codesAskedFor = new Map();
    world.documentHistory = [];
    world.formHistory = [];
    world.unsubscriptions = [];
    switchOn(world, ConfigKeys.enableApplessHome, ConfigKeys.enablePatientIdentityValidation);
    // Specs overwrite these settings in their own world for single cases, so they are only where
    // each world starts.
    world.tenant.config[ConfigKeys.patientIdentityValidationFields] = 'DOB';
    world.tenant.config[ConfigKeys.magiclinkVerificationExpiryTime] = '30';
  },
  routes: [
    ...tokenChecks,
    ...identityRoutes,
    ...downloadRoutes,
    ...consentRoutes,
    ...historyRoutes,
  ],
  graphql: [historyGraphql],
};
