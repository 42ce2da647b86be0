/*
 * Plugs video calls into the local platform. `seed` gives a world its empty collections of tokens,
 * rooms, calls and links, and the routes, call events and GraphQL part then work on those. A
 * browser needs a token from the route here before it can connect, because the media service's
 * `join` looks it up in `world.videoTokens`.
 */
import { randomUUID } from 'node:crypto';

import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import { VideoConstants } from '../../../src/app/core/constants/video-constants';
import type { Area } from '../../area';
import { fieldsOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { grant, switchOn } from '../../world/settings';
import { callEvents } from './calls';
import { linkRoutes } from './links';
import { mediaRoutes } from './media-server';
import { videoRooms } from './video-rooms';

export const video: Area = {
  seed: (world) => {
    world.videoTokens = new Set();
    world.videoRooms = [];
    world.videoCalls = new Map();
    world.videoLinks = [];
    // The callee's own time-out comes first.
    world.videoTimeouts = { ringMs: VideoConstants.ringWaitTime + 5000, rejoinMs: 15_000 };
    switchOn(world, ConfigKeys.enableApplessVideoChat);
    grant(world, 'staff', Privileges.activateVideoChat);
  },
  routes: [
    {
      method: 'POST',
      endpoint: ServerPaths.generateVidyoTocken,
      answer: ({ body }, { world }) => {
        // An empty name is refused like a missing one. The name isn't kept, so a token doesn't
        // tell who asked for it.
        if (!fieldsOf(body)['userName']) {
          throw new Refusal(422, 'A video token needs a user name.');
        }
        const token = `video-${randomUUID()}`;
        // `join` checks the token without using it up, so one token can serve a second attempt.
        world.videoTokens.add(token);
        return { token };
      },
    },
    ...linkRoutes,
    ...mediaRoutes,
  ],
  events: callEvents,
  graphql: [videoRooms],
};
