import { anotherPage } from '../../e2e/chat-room/room-page.ts';
import {
  boxes,
  openDesign,
  openRequest,
  requestWith,
} from '../../e2e/document-signing/document-page.ts';
import { addRequestType, savedField } from '../../local-platform/areas/documents/request-types.ts';
import { demoAccounts } from '../../local-platform/world/people.ts';
import { median, ratio, watchPreloading } from './measure.mjs';
import { slowly } from './slow-browser.mjs';

// A page with one field and with sixty.

const desk = { viewport: { width: 1280, height: 800 } };
const many = 60;
/** A step takes a few milliseconds, and one page is quicker than the next by a part of that. */
const pairs = 3;
const rounds = 4;
const steps = 20;

/** @param {import('./main.mjs').Bench} bench */
export async function measureFields({ browser, platform }) {
  const lines = [];
  for (const [name, prepare] of Object.entries({ keystroke, 'drag step': dragStep })) {
    const counts = Array.from({ length: pairs }, () => [1, many]).flat();
    const pages = await Promise.all(
      counts.map(async (count) => {
        const page = await anotherPage(browser, platform, desk);
        const round = await prepare(page, platform, textFields(count));
        // Or its pieces would fall among the steps of one page and not of the other.
        const preloading = watchPreloading(page);
        while (!preloading.hasEnded()) await page.waitForTimeout(100);
        return { count, page, round };
      }),
    );
    const times = { 1: [], [many]: [] };
    for (let turn = 0; turn < rounds; turn++) {
      for (const { count, round } of pages) {
        times[count].push(...(await slowly(round)));
      }
    }
    await Promise.all(pages.map(({ page }) => page.context().close()));
    const goal = { times: 1.5, of: median(times[1]), called: 'with one field' };
    lines.push(ratio(`${name} among ${many} fields`, median(times[many]), goal));
  }
  return lines;
}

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
  await openRequest(page, platform, 'patient', requestWith(platform, {}, own));
  const box = page.getByRole('textbox').first();
  await box.waitFor();
  return async () => {
    await box.fill('');
    return timesOf(page, 'keydown', (step) => page.keyboard.press(step % 6 ? 'a' : 'Space'));
  };
}

async function dragStep(page, platform, fields) {
  const signaturePalette = fields.map((field, id) => savedField({ ...field, id }));
  const type = addRequestType(platform.world, { signaturePalette });
  await openDesign(page, platform, { typeId: type.id });
  const { x, y } = await boxes(page).first().boundingBox();
  let isHeld = false;
  return async () => {
    if (!isHeld) {
      await boxes(page).first().hover();
      await page.mouse.down();
      isHeld = true;
    }
    return timesOf(page, 'mousemove', (step) =>
      page.mouse.move(x + 100 + step * 5, y + 30 + step * 5),
    );
  };
}

/** For each step, the time from its event until the frame after it has been drawn. */
async function timesOf(page, eventName, act) {
  const times = [];
  for (let step = 0; step < steps; step++) {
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
