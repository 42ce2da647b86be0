/*
 * Joins the actions on messages into one area with its start state, routes, socket events and
 * GraphQL part. Tagging and signing requests share an endpoint, where `actionRoute` picks the
 * handler by the `action` in the query; the other routes are listed beside it. The two sets of
 * events are merged by name, so a name in both would keep only the tag handler.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Privileges } from '../../../src/app/core/constants/privileges';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { Refusal, type Route, type SignedInCall } from '../../server/route';
import { grant, switchOn } from '../../world/settings';
import { deleteHistory, messageStatusRoute } from './deleting';
import {
  removeSignature,
  signatureEvents,
  signaturePictureRoute,
  uploadSignature,
} from './signing';
import { subjectRoute } from './subject';
import { addChatTags, tagEvents, tagRoutes } from './tagging';
import { translationRoutes } from './translation';

/**
 * Names must match exactly, including their case. Nothing here looks at privileges or senders, so
 * that is left to the handlers.
 */
const actions = new Map<string, (call: SignedInCall, platform: Platform) => unknown>([
  ['addchattags', addChatTags],
  ['uploadSignature', uploadSignature],
  ['removeSignature', removeSignature],
]);

/** One endpoint serves tags and signatures. */
const actionRoute: Route = {
  method: 'POST',
  endpoint: ApiEndpoints.chatSignatureAction,
  answer: (call, platform) => {
    const action = actions.get(call.query['action']);
    // A missing `action` finds no entry either and gets the same 400.
    if (!action) throw new Refusal(400, 'There is no such action.');
    return action(call, platform);
  },
};

/** What members do to messages that are there: tagging, signing, deleting, translating. */
export const messageActions: Area = {
  // The three privileges go to staff alone, and the tests count on patients being refused for
  // tagging and signing.
  seed: (world) => {
    world.translationLogs = [];
    switchOn(world, ConfigKeys.toggleChatTranslation);
    const { patientSelectioninMessageTagging, signMessage, tagMessage } = Privileges;
    grant(world, 'staff', patientSelectioninMessageTagging, signMessage, tagMessage);
  },
  routes: [
    actionRoute,
    messageStatusRoute,
    signaturePictureRoute,
    subjectRoute,
    ...tagRoutes,
    ...translationRoutes,
  ],
  events: { ...signatureEvents, ...tagEvents },
  graphql: [deleteHistory],
};
