/*
 * Compares how soon the code field behind a form's link can be used with how soon the login page's
 * user name field can. The form is added first, since the link needs its id. The two visits
 * alternate over five rounds, so a slow spell of the machine touches both, and the medians are
 * reported beside their ratio and its limit.
 */
import { linkPatientId } from '../../local-platform/areas/links/demo-links.ts';
import { itemLink } from '../../local-platform/areas/links/mail-link.ts';
import { addForm } from '../../local-platform/areas/forms/entries.ts';
import { median, watchForPage } from './pages.mjs';

const rounds = 5;

/** How long a patient waits for the code field, beside the login page; both cold and slowed. */
export async function measureLink(browser, { world, url }) {
  const { id } = addForm(world, { recipientId: linkPatientId });
  const link = itemLink(world, world.person(linkPatientId), { flow: 'forms', itemId: id });
  const times = { link: [], login: [] };
  for (let round = 0; round < rounds; round++) {
    times.login.push(await coldStart(browser, url, '#username'));
    times.link.push(await coldStart(browser, link, 'app-otp-input input'));
  }
  const [own, login] = [median(times.link), median(times.login)];
  return {
    'cold link to a usable code field, ms': {
      link: Math.round(own),
      'login page': Math.round(login),
      ratio: +(own / login).toFixed(2),
      'at most': 1.5,
    },
  };
}

async function coldStart(browser, url, field) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  // Init scripts run only in documents loaded after they are added, so this comes before goto.
  await page.addInitScript(watchForPage);
  await page.goto(url, { waitUntil: 'commit' });
  const time = await page.evaluate((seen) => pageIsUsable(seen, 'none'), field);
  await context.close();
  return time;
}
