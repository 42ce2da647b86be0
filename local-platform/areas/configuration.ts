/*
 * Answers the app's configuration request on an open route, and lets a caller change settings or
 * privileges while people are connected. Both change functions first write to the world and then
 * push the same socket event, in which `configurationType` tells the client which payload comes
 * with it. The version check stands apart from them: it compares the version in a request's query
 * with the newest one that the world knows.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import type { Privileges } from '../../src/app/core/constants/privileges';
import type { Area } from '../area';
import type { Platform } from '../platform';
import type { Incoming } from '../server/incoming';
import type { Person } from '../world/people';
import type { World } from '../world/world';

/** What the servers say about the app itself, and how they tell clients of changed settings. */
export const configuration: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.configuration,
      open: true,
      // The web theme is keyed by the bundle identifier that the client sent, and its redirect is
      // built from the origin header, so the sign-in returns to the host that the page came from.
      answer: ({ headers, query }) => ({
        configurations: { allowedFileFormat: ['pdf', 'doc', 'docx', 'jpg', 'jpeg', 'png'] },
        // Where a sign-in elsewhere leads back to. Phone apps have an address of their own.
        themes:
          query['platform'] === 'web'
            ? { [query['bundleIdentifier']]: { redirect_uri: `${headers.origin}/login` } }
            : {},
        appUpgradeMessages: {
          contentMessage: 'A new version of the app is ready for you.',
          cancelText: 'Later',
          confirmText: 'Update',
          upgradeUrl: 'https%3A//store.test/vorabel',
          upgradeUrlForIpad: 'https%3A//store.test/vorabel-ipad',
        },
        feedbackSubmittedSuccess: 'Thank you. We have your message.',
        applessLinkAlreadyInUse: 'This link is already in use on another device.',
        videoApplessExpiry: 'This video call has ended.',
        videoApplessMessage: 'Please wait. Your care team lets you in soon.',
      }),
    },
  ],
};

/** The clinic changes its settings; everybody who is signed in hears of it. */
export function changeSettings(platform: Platform, settings: Record<string, string>): void {
  // Merges in place: settings that are not named keep their values. It comes before the sending,
  // so a client that asks again at once finds the new values.
  Object.assign(platform.world.tenant.config, settings);
  // Only the changed settings travel, so { a: '1' } is sent as a single pair with key 'a' and
  // value '1'.
  const tenantData = Object.entries(settings).map(([key, value]) => ({
    configuration_key: key,
    configuration_value: value,
  }));
  for (const person of platform.world.people) {
    platform.sockets.send(person, SocketEvents.updateConfigPolling, {
      configurationType: 'updateTenant',
      tenantData,
    });
  }
}

export function changePrivileges(
  platform: Platform,
  person: Person,
  privileges: Privileges[],
): void {
  // Replaces the whole list, so the caller must pass the privileges that the person keeps as well
  // as the new ones.
  person.privileges = privileges;
  platform.sockets.send(person, SocketEvents.updateConfigPolling, {
    configurationType: 'updatePrivilage',
    privilageData: privileges,
  });
}

/** Versions look like "5.93.1-20251016001"; their numbers count from the left. */
export function isUpdateAvailable({ newestAppVersion }: World, { query }: Incoming): boolean {
  // Compared as numbers, 10 is more than 9, which it would not be as text.
  const numbers = (version: string) => version.split(/[.-]/).map(Number);
  // A missing version becomes [0], so any newest version that starts above zero counts as an
  // update.
  const own = numbers(query['version'] ?? '');
  const newest = numbers(newestAppVersion);
  // The first number that differs decides: for 5.94.0 against 5.93.1 that is index 1, and 94 > 93
  // means an update, whatever follows. Equal versions give -1, and so no update.
  const first = newest.findIndex((number, index) => number !== own[index]);
  return newestAppVersion !== '' && first >= 0 && newest[first] > own[first];
}
