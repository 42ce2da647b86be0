import { requestWith, signingPath } from '../../e2e/document-signing/document-page.ts';
import { roomPath } from '../../e2e/chat-room/room-page.ts';
import { addRoom } from '../../local-platform/areas/messaging/builders.ts';
import { demoAccounts } from '../../local-platform/world/people.ts';
import { RoutePaths } from '../../src/app/core/constants/route-paths.ts';
import { holdings, signedInPage, stayFlat } from './measure.mjs';

// The first page of each area, opened from the home page. Video calls have no page without a call;
// links without an account and the chat room have times of their own.

const home = [RoutePaths.home, 'nav .tile'];

/** Each page's path, and what on it shows that its content has come. */
function firstPages(platform) {
  const userId = demoAccounts.scheduler;
  const request = requestWith(platform, { recipientId: userId }, [{ fieldForUser: userId }]);
  return {
    inbox: [RoutePaths.activeMessages, 'app-thread-row'],
    forms: [RoutePaths.formCenter, 'a#pending-forms'],
    documents: [RoutePaths.documentCenter, 'a#pending-documents'],
    signing: [signingPath(request), 'app-field-box'],
    calendar: [RoutePaths.scheduleCenterVisits, 'app-calendar .calendar-day'],
    'new visit': [RoutePaths.createVisit, 'app-patient-information #site-dropdown'],
    patients: [RoutePaths.patientActivity, 'app-patient-listing li'],
    'add people': [RoutePaths.addUser, 'app-patient-search input'],
    profile: [RoutePaths.profileUser, 'app-profile-picture'],
    education: [RoutePaths.educationCenterMaterial, 'li#item-0'],
    booking: ['/appointment-booking', 'app-appointment-booking input'],
  };
}

/** @param {import('./main.mjs').Bench} bench */
export function areaTimes(bench) {
  return Object.entries(firstPages(bench.platform)).map(([name, area]) => ({
    name: `first opening: ${name}`,
    // A fresh page for each: one area would warm up the code that it shares with the next.
    prepare: async () => {
      const page = await signedInPage(bench, 'scheduler', home[0]);
      return async () => ({ page, time: await page.evaluate(open, area) });
    },
  }));
}

/** @param {import('./main.mjs').Bench} bench */
export async function measureRounds(bench) {
  const { scheduler, nurse } = demoAccounts;
  const room = addRoom(bench.platform.world, { memberIds: [scheduler, nurse] }, [
    { fromId: nurse, text: 'Can you move the visit?' },
  ]);
  const areas = [...Object.values(firstPages(bench.platform)), [roomPath(room), 'app-composer']];
  const page = await signedInPage(bench, 'scheduler', home[0]);
  const visitAll = async (count) => {
    for (let round = 0; round < count; round++) {
      for (const area of areas) {
        await page.evaluate(open, area);
        await page.evaluate(open, home);
      }
    }
    return holdings(page);
  };
  const first = await visitAll(1);
  const fifth = await visitAll(4);
  await page.context().close();
  return stayFlat('five rounds through all areas', fifth, first, 'the first round');
}

/** In the page. As the browser's own buttons do it: not every page has a tile. */
async function open([path, seen]) {
  const begin = startOpening();
  history.pushState(null, '', path);
  dispatchEvent(new PopStateEvent('popstate'));
  return (await pageIsUsable(seen)) - begin;
}
