/*
 * Measures the chat in four ways: the time from a tap in the inbox to the last row, smoothness and
 * redraws in a long room, what stays in memory after many room switches, and delivery over cut
 * connections. chatTimes only describes a timing, whose prepare is called later, while the measure
 * functions drive their pages themselves and return finished report lines. Where a room is opened
 * from the inbox, it is added to the platform first, so that its row is there to tap.
 */
import { writeThroughCuts } from '../../e2e/chat-room/delivery-run.ts';
import {
  anotherPage,
  enterRoom,
  loadAllPages,
  redrawsWhileTyping,
} from '../../e2e/chat-room/room-page.ts';
import { addRoom } from '../../local-platform/areas/messaging/builders.ts';
import { demoAccounts } from '../../local-platform/world/people.ts';
import { RoutePaths } from '../../src/app/core/constants/route-paths.ts';
import {
  atMost,
  figure,
  fling,
  holdings,
  median,
  percentile,
  ratio,
  signedInPage,
  staticCopy,
  stayFlat,
  timeTap,
} from './measure.mjs';
import { slowly } from './slow-browser.mjs';

// A chat of 2,000 messages.

const flings = 3;
/**
 * Even, like the ten visits before it, so both memory readings come after leaving the room of 40
 * messages.
 */
const switches = 30;

const lastRow = '.group:last-child app-message-row:last-child';

const openInbox = (bench) => signedInPage(bench, 'nurse', RoutePaths.activeMessages);
const open = (page, { id }) => timeTap(page, `#goto-chat-page-${id} button`, lastRow);

/** @param {import('./main.mjs').Bench} bench */
export function chatTimes(bench) {
  const room = addRoom(bench.platform.world, {}, talk(2000));
  const prepare = async () => {
    const page = await openInbox(bench);
    return async () => ({ page, time: await open(page, room) });
  };
  return [{ name: 'first tap to the last row of 2,000', prepare, emptyStarts: 0.5 }];
}

/** @param {import('./main.mjs').Bench} bench */
export async function measureChat(bench) {
  const { browser, platform } = bench;
  const room = addRoom(platform.world, {}, talk(2000));
  const page = await openInbox(bench);
  await open(page, room);
  await loadAllPages(page);
  const patient = await anotherPage(browser, platform);
  await enterRoom(patient, platform, 'patient', room);
  // The last of the 2,000 messages has place 1999, which is odd and so the nurse's own. Its read
  // mark depends on the patient having entered, and if it came later it could be counted among the
  // redraws.
  await page.locator(`${lastRow} .read`).waitFor();
  const redraws = await redrawsWhileTyping(page, patient);
  await patient.context().close();

  const still = await staticCopy(page, 'app-message-list', 'display:flex');
  const [frames, staticFrames] = [[], []];
  for (let round = 0; round < flings; round++) {
    frames.push(await slowFrame(page));
    staticFrames.push(await slowFrame(still));
  }
  await page.context().close();

  // With 95th percentiles of 16, 17 and 30 ms on the copy, the median is 17, so the goal is at
  // most 34 ms.
  const staticGoal = { times: 2, of: median(staticFrames), called: 'a static page' };
  return [
    ratio('frame while scrolling all 2,000, 95th percentile', median(frames), staticGoal),
    atMost('changes to rows while both sides type', redraws, 0, ''),
  ];
}

/** @param {import('./main.mjs').Bench} bench */
export async function measureSwitches(bench) {
  const rooms = [2000, 40].map((length) => addRoom(bench.platform.world, {}, talk(length)));
  const page = await openInbox(bench);
  const visit = async (count) => {
    for (let turn = 0; turn < count; turn++) {
      await open(page, rooms[turn % 2]);
      await page.locator('app-composer').waitFor();
      await page.locator('app-chat-page #footer-back').click();
      // Until the page has left the DOM, its rows could be taken for those of the next room.
      await page.locator('app-chat-page').waitFor({ state: 'detached' });
    }
    return holdings(page);
  };
  // The first visits load and compile code.
  const before = await visit(10);
  const after = await visit(switches);
  await page.context().close();
  return stayFlat(`${switches} room switches`, after, before, 'before them');
}

/**
 * Ends the run with an error when a message is lost, doubled, out of order or left at Sending.
 * @param {import('./main.mjs').Bench} bench
 */
export async function measureDelivery({ browser, platform }) {
  const cuts = 100;
  const nurse = await anotherPage(browser, platform);
  const patient = await anotherPage(browser, platform);
  const { messages, resent } = await writeThroughCuts(platform, { nurse, patient }, cuts);
  await Promise.all([nurse, patient].map((page) => page.context().close()));
  const held = figure(`messages through ${cuts} cut connections`, messages, '');
  return [
    { ...held, goal: 'each once, in order, on the server and both screens', isMet: true },
    figure('sent again after a cut', resent, ''),
  ];
}

function talk(length) {
  const texts = [
    'Thank you.',
    'The pump beeps every few minutes since this morning, and the display shows a code.',
    'It says <b>AIR IN LINE</b>.<br>See www.larkfield.org/pump for the steps.',
  ];
  // Patient and nurse take turns and the three texts repeat, so the pattern starts anew after six
  // messages.
  return Array.from({ length }, (_, place) => ({
    fromId: place % 2 ? demoAccounts.nurse : demoAccounts.patient,
    text: texts[place % texts.length],
  }));
}

async function slowFrame(page) {
  // The live list and its copy are tabs of one context, and a tab in the background may get no
  // animation frames.
  await page.bringToFront();
  const { frames } = await slowly(() => fling(page.locator('[role=log]'), -1));
  return percentile(frames, 95);
}
