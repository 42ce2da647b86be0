/*
 * Times a keystroke while signing and a drag step while designing, each on a page with one field
 * and with sixty, so that the figures show what more fields cost. keystroke and dragStep set up
 * their page and then return a function that takes the steps. fieldTimes runs the setup in prepare
 * and leaves the steps for the timed part. Both pass their input to timesOf, which measures each
 * step in the page itself.
 */
import { anotherPage } from '../../e2e/chat-room/room-page.ts';
import {
  boxes,
  requestWith,
  signingPath,
  startDesign,
} from '../../e2e/document-signing/document-page.ts';
import { openSignedIn } from '../../e2e/support/session.ts';
import { addRequestType, savedField } from '../../local-platform/areas/documents/request-types.ts';
import { demoAccounts } from '../../local-platform/world/people.ts';
import { median, watchPreloading } from './measure.mjs';

// A page with one field and with sixty.

const desk = { viewport: { width: 1280, height: 800 } };
const steps = 20;

/** @param {import('./main.mjs').Bench} bench */
export function fieldTimes({ browser, platform }) {
  const kinds = { keystroke, 'drag step': dragStep };
  return Object.entries(kinds).flatMap(([kind, open]) =>
    [1, 60].map((count) => ({
      name: `${kind} among ${count} field(s)`,
      prepare: async () => {
        const page = await anotherPage(browser, platform, desk);
        const takeSteps = await open(page, platform, textFields(count));
        // Or its pieces would fall among the steps of one page and not of the other.
        const preloading = watchPreloading(page);
        while (!preloading.hasEnded()) await page.waitForTimeout(100);
        return async () => ({ page, time: median(await takeSteps()) });
      },
    })),
  );
}

/**
 * Four fields to a row, 380 apart and 320 wide, so none overlap. Index 5 lands at 100 + 380 = 480
 * from the left and 150 + 120 = 270 from the top.
 */
function textFields(count) {
  return Array.from({ length: count }, (_, index) => ({
    paletteType: 'Text',
    horizontalSpaceLeft: 100 + (index % 4) * 380,
    verticalSpaceTop: 150 + Math.floor(index / 4) * 120,
    signaturePaletteWidth: 320,
    signaturePaletteHeight: 80,
  }));
}

async function keystroke(page, platform, fields) {
  const own = fields.map((field) => ({ ...field, fieldForUser: demoAccounts.patient }));
  const request = requestWith(platform, {}, own);
  await openSignedIn(page, platform, 'patient', signingPath(request));
  const box = page.getByRole('textbox').first();
  await box.waitFor();
  return async () => {
    await box.focus();
    // Steps 0, 6, 12 and 18 press the space bar, so the letters come in words of five.
    return timesOf(page, 'keydown', (step) => page.keyboard.press(step % 6 ? 'a' : 'Space'));
  };
}

async function dragStep(page, platform, fields) {
  const signaturePalette = fields.map((field, id) => savedField({ ...field, id }));
  const type = addRequestType(platform.world, { signaturePalette });
  await startDesign(page, platform, { typeId: type.id });
  const { x, y } = await boxes(page).first().boundingBox();
  return async () => {
    await boxes(page).first().hover();
    await page.mouse.down();
    return timesOf(page, 'mousemove', (step) =>
      page.mouse.move(x + 100 + step * 5, y + 30 + step * 5),
    );
  };
}

/** For each step, the time from its event until the frame after it has been drawn. */
async function timesOf(page, eventName, act) {
  const times = [];
  for (let step = 0; step < steps; step++) {
    // The listener has to be in place before act sends the event, and it serves one event only.
    // Capturing on the window starts the clock before handlers further down the page run.
    await page.evaluate((name) => {
      window.drawn = new Promise((resolve) => {
        const time = () => {
          const start = performance.now();
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)));
        };
        addEventListener(name, time, { capture: true, once: true });
      });
    }, eventName);
    await act(step);
    times.push(await page.evaluate(() => window.drawn));
  }
  return times;
}
