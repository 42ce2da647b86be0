/*
 * Joins the archive, mark, forward and tag removal routes with the review event into one area, and
 * seeds a tenant setting and a privilege for it.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Area } from '../../area';
import { grant } from '../../world/settings';
import { archiveRoutes } from './archive';
import { forwardRoute } from './forward';
import { markRoutes, reviewEvents } from './marks';
import { tagRemovalRoute } from './tag-removal';

/** What a member does to a thread as a whole. */
export const threadActions: Area = {
  seed: (world) => {
    world.tenant.config[ConfigKeys.messageForwardingBehaviour] =
      AppConstants.messageForwardingBehaviourOptions.userPreference;
    // Only the scheduler gets this grant here; the spec expects a nurse who archives for all to be
    // refused.
    grant(world, 'scheduler', Privileges.archiveChatMessagesForAllUser);
  },
  routes: [...archiveRoutes, ...markRoutes, forwardRoute, tagRemovalRoute],
  events: reviewEvents,
};
