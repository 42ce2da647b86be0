/*
 * Signs a user in through an outside identity provider, as a browser and as a phone, and checks
 * that a sign-in which is refused, cancelled or forged leads nowhere. The user name decides the
 * way: this user is sent to the provider, comes back with a code and a state, and the app has the
 * server redeem the code. Tests hold answers or script files on the platform to put a cancel, a
 * link or another user in between. They then count the redeem and authorize calls, since the page
 * alone can't show that a late answer was dropped. Helpers at the end play the browser outside the
 * app and start the variant that passes a learning platform first.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { answerAlert } from '../support/alerts';
import { holdFiles } from '../support/network';
import { Phone } from '../support/phone';
import {
  giveUserName,
  giveUserNameHere,
  passwordField,
  signInHere,
  userNameField,
} from '../support/sign-in';
import { expect, test } from '../support/test';

const leo = { username: 'leo.fischer@pinewater.test' };

test('signs in at the provider of the own organisation', async ({ page, platform }) => {
  await giveUserName(page, leo);
  await page.getByRole('link', { name: 'Continue as Leo Fischer' }).click();
  await expect(page).toHaveURL('/home');

  const [{ query }] = platform.received('provider/authorize');
  expect(query).toMatchObject({ login_hint: leo.username, scope: 'openid profile email' });
  // The state redeemed must be the one sent to the provider, which ties the code to the sign-in
  // begun here. The exact list also proves that it was redeemed just once.
  expect(signIns(platform)).toEqual([
    expect.objectContaining({ state: query['state'], platform: 'web', loginplatform: 'idpclient' }),
  ]);
});

test('who comes back sees that it goes on, as the organisation of the link looks', async ({
  page,
  platform,
}) => {
  await page.goto('/login?source=kestova');
  await expect(page).toHaveURL('/login');
  await giveUserNameHere(page, leo);
  const provider = page.getByRole('link', { name: 'Continue as Leo Fischer' });
  await expect(provider).toBeVisible();
  // Held so that the page between provider and home stays long enough to be looked at. Without it
  // the message could be gone before it is checked.
  const hold = platform.faults.hold(ApiEndpoints.chatWindowWrapperAuthenticateForgerok);
  await provider.click();
  await expect(page.getByText('Checking your session')).toBeVisible();
  await expect(page.getByRole('textbox')).toHaveCount(0);
  hold.end();
  await expect(page).toHaveURL('/home');
  await expect(page.locator('app-home')).toHaveClass(/theme-kestova/);
});

test('says so when the provider has not let the user in', async ({ page, platform }) => {
  // The account has to be disabled before the sign-in starts, so that the provider turns the user
  // away and the app is reached again without a session.
  platform.world.findAccount(leo.username)!.account = 'disabled';
  await giveUserName(page, leo);
  await page.getByRole('link', { name: 'Continue as Leo Fischer' }).click();
  await expect(page.getByRole('alert')).toHaveText('Your organization has not signed you in.');
  await expect(userNameField(page)).toHaveValue(leo.username);

  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByRole('link', { name: 'Continue as Leo Fischer' })).toBeVisible();
  // Opening the address directly tests a return that names an error. The user name must be filled
  // in even after this full page load.
  await page.goto('/login?error=access_denied');
  await expect(page.getByRole('alert')).toContainText("didn't sign you in");
  await expect(userNameField(page)).toHaveValue(leo.username);
});

/**
 * Each row pairs a title with a step that breaks one thing. The step receives page and platform,
 * and uses the one it needs.
 */
const obstacles: [what: string, meet: (page: Page, platform: RunningPlatform) => unknown][] = [
  [
    'a server that answers with nothing',
    (_, { faults }) => faults.fail(ApiEndpoints.chatWindowWrapperAuthenticateForgerok, 200, ''),
  ],
  [
    'a provider out of reach',
    (_, { faults }) => faults.fail('provider/.well-known/openid-configuration', 503),
  ],
  [
    'a provider whose address is a script',
    (_, { faults }) =>
      faults.fail('provider/.well-known/openid-configuration', 200, {
        authorization_endpoint: 'javascript:void(0)//',
      }),
  ],
  ['a lost part of the app', (page) => page.route('**/*.js', (route) => route.abort())],
];
for (const [what, meet] of obstacles) {
  test(`${what} leaves the user at the login form`, async ({ page, platform }) => {
    await page.goto('/login');
    await userNameField(page).fill(leo.username);
    // Called after the login page has loaded and the name is typed, so the obstacle meets just the
    // step behind Next. Blocking the scripts any earlier would keep the form itself from
    // appearing.
    await meet(page, platform);
    await page.getByRole('button', { name: 'Next' }).click();
    await expect(page.getByRole('alert')).toContainText('Failed to initiate authentication.');
    await expect(page.getByRole('button', { name: 'Next' })).toBeEnabled();
  });
}

test('where the code for it went with its build, the newer one is offered', async ({ page }) => {
  await page.goto('/login');
  // A hash that differs from the running build makes the app see that a newer one is there, so it
  // can offer a refresh rather than report a plain failure.
  await page.route('**/build-info.json*', (route) => route.fulfill({ json: { hash: 'newer' } }));
  await page.route('**/chunk-*.js', async (route) => {
    const response = await route.fetch();
    // Chunk names don't tell what is inside, so each chunk is fetched and searched. The one that
    // asks for the provider's configuration is lost; the others are passed on unchanged.
    const isGone = (await response.text()).includes('openid-configuration');
    await (isGone ? route.abort() : route.fulfill({ response }));
  });
  await giveUserNameHere(page, leo);
  await expect(page.getByRole('button', { name: 'Refresh now' })).toBeVisible();
  // Files that are still under way when the test ends would fail it.
  await page.unrouteAll({ behavior: 'wait' });
  await answerAlert(page, 'Refresh now');
});

test('who cancels stays, and may sign in another way', async ({ page, platform }) => {
  const hold = platform.faults.hold('provider/.well-known/openid-configuration');
  // The wait is set up before the name is given and awaited afterwards, so a quick request can't
  // slip by.
  const asked = page.waitForRequest(/openid-configuration/);
  await giveUserName(page, leo);
  // Cancelling earlier could stop the sign-in before it asks for anything, and the held answer
  // would then test nothing.
  await asked;
  await page.getByRole('button', { name: 'Cancel' }).click();
  hold.end();

  await signInHere(page, platform.account('nurse'));
  await expect(page).toHaveURL('/home');
  // The configuration was released after the cancel, yet nobody was sent to the provider, before
  // or after the nurse signed in.
  expect(platform.received('provider/authorize')).toEqual([]);
});

for (const hasLearningPlatform of [false, true]) {
  const what = hasLearningPlatform ? 'learning platform' : 'provider';
  test(`code for the ${what} that comes after a cancel leads nobody there`, async ({
    page,
    platform,
  }) => {
    platform.world.identityProviders[0].hasLearningPlatform = hasLearningPlatform;
    await page.goto('/login');
    // The form must be there before chunks are held, as its own code may come in such files too.
    await expect(userNameField(page)).toBeVisible();
    const late = await holdFiles(page, '**/chunk-*.js');
    await giveUserNameHere(page, leo);
    await page.getByRole('button', { name: 'Cancel' }).click();
    const nurse = platform.account('nurse');
    await giveUserNameHere(page, nurse);
    // A half-typed password shows that the nurse is in the middle of signing in when the code for
    // the cancelled sign-in arrives.
    await passwordField(page).fill('half of');
    // Listening starts before the files are let go, so the end of the first one can't be missed.
    // Only once it has arrived does the nurse finish the password.
    const code = page.waitForEvent('requestfinished', (request) =>
      request.url().includes('chunk-'),
    );
    late.end();
    await code;
    await passwordField(page).fill(nurse.password);
    await page.keyboard.press('Enter');
    await expect(page).toHaveURL('/home');
    expect(platform.received(ApiEndpoints.chatWindowWrapperAuthenticateForgerok)).toEqual([]);
  });
}

test("nobody is signed in to a stranger's account by a link", async ({ page, platform }) => {
  // Puts the code in place again for each visit, so the second try doesn't depend on what the
  // first did with it.
  const strangersCode = () => {
    platform.world.authCodes.set('gift', { personId: 82, redirectUri: `${platform.url}/login` });
    return '/login?code=gift&state=strangers';
  };
  // Here no sign-in has been started in this browser, so there is no state that the link could
  // match.
  await page.goto(strangersCode());
  await expect(page).toHaveURL('/login');

  // The user has started a sign-in, but not this one.
  await giveUserName(page, leo);
  // Reaching the provider's page proves that a sign-in is under way. The link that follows brings
  // a valid code but a state of its own, and must still be refused.
  await expect(page.getByRole('heading', { name: 'Pinewater sign-in' })).toBeVisible();
  await page.goto(strangersCode());
  await expect(page).toHaveURL('/login');
  await giveUserNameHere(page, leo);
  await page.getByRole('link', { name: 'Continue as Leo Fischer' }).click();
  await expect(page).toHaveURL('/home');
  // One redemption, and not with the gift code: the user's own sign-in works after the link was
  // turned down.
  expect(signIns(platform)).toHaveLength(1);
  expect(signIns(platform)).not.toContainEqual(expect.objectContaining({ code: 'gift' }));
});

test("a phone signs in through its own browser, which a stranger's link can't imitate", async ({
  page,
  platform,
}) => {
  // The phone is set up before the app opens, so the app finds the plugins when it starts.
  const phone = await Phone.hold(page, 'ios');
  await giveUserName(page, leo);
  await expect.poll(() => opened(phone)).toHaveLength(1);
  expect(opened(phone)[0].target).toBe('_system');

  // The forged link arrives while the real sign-in is waiting. It must not be redeemed, and must
  // not use up the waiting sign-in either, since the genuine return comes right after it.
  await phone.openBy('vorabel://sso?code=gift&state=strangers');
  await phone.openBy(await wayBack(page, opened(phone)[0].url, 'Continue as Leo Fischer'));
  await expect(page).toHaveURL('/home');
  expect(signIns(platform)).toHaveLength(1);
});

test('a phone that comes back for a cancelled sign-in drops the one begun since', async ({
  page,
  platform,
}) => {
  const phone = await Phone.hold(page, 'ios');
  await giveUserName(page, leo);
  await expect.poll(() => opened(phone)).toHaveLength(1);
  // Fetched before the cancel but not opened yet, so the phone can come back with a genuine answer
  // to a sign-in that has been called off.
  const address = await wayBack(page, opened(phone)[0].url, 'Continue as Leo Fischer');
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Holds the check of the nurse's name, so this second sign-in is still undecided when the phone
  // returns.
  const check = platform.faults.hold(ApiEndpoints.getAppAuthURL);
  await giveUserNameHere(page, platform.account('nurse'));
  await check.hasArrived;
  const login = platform.faults.hold(ApiEndpoints.chatWindowWrapperAuthenticateForgerok);
  await phone.openBy(address);
  await login.hasArrived;
  // The order matters: the check is answered while the returning sign-in is still being redeemed.
  // If the nurse's sign-in were still alive, it would now go on and ask whether a one-time
  // password is enabled, which the last line rules out.
  check.end();
  login.end();
  await expect(page).toHaveURL('/home');
  expect(platform.received(ApiEndpoints.otpEnabledEndpoint)).toEqual([]);
});

test('a link that names the user drops the answer for a typed name', async ({ page, platform }) => {
  const phone = await Phone.hold(page, 'ios');
  const nurse = platform.account('nurse');
  const check = platform.faults.hold(ApiEndpoints.getAppAuthURL);
  await giveUserName(page, leo);
  await check.hasArrived;
  // The link replaces the typed name while the check for that name is still held. The answer
  // released below therefore belongs to a name that is no longer in the field.
  await phone.openBy(`vorabel://open?email=${nurse.username}`);
  await expect(userNameField(page)).toHaveValue(nurse.username);
  check.end();
  await signInHere(page, nurse);
  await expect(page).toHaveURL('/home');
  // Unlike signIns, this looks at every call to the endpoint, so even a request for the
  // configuration would fail the test.
  expect(platform.received(ApiEndpoints.chatWindowWrapperAuthenticateForgerok)).toEqual([]);
});

test.describe('with a learning platform on the way', () => {
  test.beforeEach(({ platform }) => {
    platform.world.identityProviders[0].hasLearningPlatform = true;
  });

  test('a browser visits one after the other', async ({ page, platform }) => {
    await startInOktaFlow(page, platform);
    await page.getByRole('link', { name: 'Sign in to learn' }).click();
    await page.getByRole('link', { name: 'Continue as Leo Fischer' }).click();
    // A pattern, because the app runs at another host here and a bare path would be resolved
    // against the base URL.
    await expect(page).toHaveURL(/\/home$/);
    expect(platform.received('provider/authorize')[0].query['login_hint']).toBe(leo.username);
    expect(signIns(platform)).toHaveLength(1);
  });

  test('a phone shows both over the app', async ({ page, platform }) => {
    const phone = await Phone.hold(page, 'android');
    await startInOktaFlow(page, platform);
    // Plays the in-app browser going to an address, which is how the app learns that a page there
    // is done.
    const load = (url: string) => phone.fire('InAppBrowser', 'loadstart', { url });

    await expect.poll(() => opened(phone)).toHaveLength(1);
    // The return from the learning platform closes the first page and opens the provider's, so the
    // second entry in the list of opened pages is the provider.
    await load(await wayBack(page, opened(phone)[0].url, 'Sign in to learn'));
    await expect.poll(() => opened(phone)).toHaveLength(2);
    expect(phone.asked('InAppBrowser', 'close')).toHaveLength(1);

    // It stays hidden when the provider has no question.
    expect(opened(phone)[1].features).toContain('hidden=yes');
    // A finished load at the provider's own address means that it has something to ask, so the app
    // has to show the page now.
    await phone.fire('InAppBrowser', 'loadstop', { url: opened(phone)[1].url });
    await expect.poll(() => phone.asked('InAppBrowser', 'show')).toHaveLength(1);
    await load(await wayBack(page, opened(phone)[1].url, 'Continue as Leo Fischer'));
    await expect(page).toHaveURL(/\/home$/);
    expect(phone.asked('InAppBrowser', 'close')).toHaveLength(2);
    expect(signIns(platform)).toHaveLength(1);
  });

  test('a page that still loads unseen goes with the cancelled sign-in', async ({
    page,
    platform,
  }) => {
    const phone = await Phone.hold(page, 'android');
    await startInOktaFlow(page, platform);
    await expect.poll(() => opened(phone)).toHaveLength(1);
    const url = await wayBack(page, opened(phone)[0].url, 'Sign in to learn');
    await phone.fire('InAppBrowser', 'loadstart', { url });
    await expect.poll(() => opened(phone)).toHaveLength(2);
    await page.getByRole('button', { name: 'Cancel' }).click();
    // The first close belongs to the learning platform's page, the second to the provider's. No
    // loadstop was fired, so that second page was cancelled while still hidden.
    await expect.poll(() => phone.asked('InAppBrowser', 'close')).toHaveLength(2);
  });
});

/** What the server was asked to redeem. */
function signIns(platform: RunningPlatform): unknown[] {
  // The same endpoint also answers requests for the configuration. They are left out, so a length
  // of 1 means one redemption.
  return platform
    .received(ApiEndpoints.chatWindowWrapperAuthenticateForgerok)
    .filter(({ query }) => query['action'] !== 'config')
    .map(({ body }) => body);
}

/**
 * Lists the pages opened so far, oldest first. Callers poll the length before they use an index,
 * because the app opens a page some time after the step that leads to it.
 */
function opened(phone: Phone) {
  return phone.asked<{ url: string; target: string; features: string }>('InAppBrowser', 'open');
}

/** Plays the browser that the phone opens beside the app; returns the address it is sent back to. */
async function wayBack(page: Page, address: string, choice: string): Promise<string> {
  // A page of the same context shares its cookies but leaves the app's page where it is.
  const other = await page.context().newPage();
  await other.goto(address);
  const link = other.getByRole('link', { name: choice });
  let target = (await link.getAttribute('href'))!;
  // An href that starts with http is itself the address to return to. Otherwise the link is
  // clicked and the address read from the redirect's location header, so it is known even when a
  // browser page can't open its scheme.
  if (!target.startsWith('http')) {
    const [answer] = await Promise.all([other.waitForResponse(/approve/), link.click()]);
    target = answer.headers()['location'];
  }
  await other.close();
  return target;
}

/** The app at this name has the identity service switched on; its fields begin with the kept name. */
async function startInOktaFlow(page: Page, platform: RunningPlatform): Promise<void> {
  const app = `http://okta.localhost:${platform.port}`;
  // Local storage belongs to an origin, so a page of this host has to be open before the name can
  // be stored. A plain JSON file will do, and doesn't start the app.
  await page.goto(`${app}/assets/i18n/en.json`);
  await page.evaluate(([key, name]) => localStorage.setItem(key, name), [
    storageKeys.rememberUsername,
    leo.username,
  ] as const);
  await page.goto(`${app}/login`);
  await page.getByRole('button', { name: 'Next' }).click();
}
