import { anotherPage } from '../../e2e/chat-room/room-page.ts';
import {
  boxes,
  openDesign,
  openRequest,
  requestWith,
} from '../../e2e/document-signing/document-page.ts';
import { addRequestType, savedField } from '../../local-platform/areas/documents/request-types.ts';
import { demoAccounts } from '../../local-platform/world/people.ts';
import { median, ratio, slowDown } from './measure.mjs';

// A page with one field and with sixty.

const many = 60;
const rounds = 3;
const steps = 20;

/** @param {import('./main.mjs').Bench} bench */
export async function measureFields({ browser, platform }) {
  const lines = [];
  for (const [name, measure] of Object.entries({ keystroke, 'drag step': dragStep })) {
    const timeAmong = async (count) => {
      const page = await anotherPage(browser, platform, { viewport: { width: 1280, height: 800 } });
      const time = await measure(page, platform, textFields(count));
      await page.context().close();
      return time;
    };
    const [alone, among] = [[], []];
    for (let round = 0; round < rounds; round++) {
      alone.push(await timeAmong(1));
      among.push(await timeAmong(many));
    }
    const goal = { times: 1.5, of: median(alone), called: 'with one field' };
    lines.push(ratio(`${name} among ${many} fields`, median(among), goal));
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
  await page.getByRole('textbox').first().click();
  return timeOf(page, 'keydown', (step) => page.keyboard.press(step % 6 ? 'a' : 'Space'));
}

async function dragStep(page, platform, fields) {
  const signaturePalette = fields.map((field, id) => savedField({ ...field, id }));
  const type = addRequestType(platform.world, { signaturePalette });
  await openDesign(page, platform, { typeId: type.id });
  await boxes(page).first().hover();
  const { x, y } = await boxes(page).first().boundingBox();
  await page.mouse.down();
  return timeOf(page, 'mousemove', (step) =>
    page.mouse.move(x + 100 + step * 5, y + 30 + step * 5),
  );
}

/** The median time from an event until the frame after it has been drawn. */
async function timeOf(page, eventName, act) {
  await slowDown(page);
  await page.evaluate((name) => {
    const time = () => {
      const start = performance.now();
      window.drawn = new Promise((resolve) =>
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start))),
      );
    };
    addEventListener(name, time, true);
  }, eventName);
  const times = [];
  for (let step = 0; step < steps; step++) {
    await act(step);
    times.push(await page.evaluate(() => window.drawn));
  }
  return median(times);
}
