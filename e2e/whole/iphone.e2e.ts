/*
 * Drives WebKit through Selenium to try what depends on that browser: sound without a tap, the
 * clipboard, files kept in a private window, a signature drawn with the pointer, and a page
 * restored by Forward. Each test sets up its own data on the local platform, acts through the
 * `webKit` helper, and checks what the page shows, with several also checking what the platform
 * has stored. Where the page doesn't show a result, a script put into it beforehand records it, so
 * such scripts must run before the action they observe.
 */
import { writeFile } from 'node:fs/promises';
import { By, Key } from 'selenium-webdriver';
import { drawPage } from '../../local-platform/areas/documents/pdf-pages';
import { sendDemoLinks } from '../../local-platform/areas/links/demo-links';
import { removeMember } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { onePagePdf } from '../../local-platform/world/pdf';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { born, codesSent, linkTo } from '../appless/link-steps';
import { filesNamed } from '../chat-room/composer-box';
import { roomPath, untilInRoom } from '../chat-room/room-page';
import { withoutSavedSignatures } from '../document-signing/document-page';
import { expect, openSignedIn, test } from '../support/webkit';

test('a patient hears a call without a tap, writes, and finds her draft after a reload', async ({
  platform,
  webKit,
}) => {
  const patient = platform.account('patient');
  const room = addRoom(platform.world);
  await webKit.driver.get(`${platform.url}/login`);
  await webKit.type('User name', patient.username + Key.ENTER);
  await webKit.type('Password', patient.password + Key.ENTER);
  await webKit.see('Welcome');
  // Without this wait the push below could be sent before the patient's socket has joined, and the
  // call would reach nobody.
  await platform.sockets.untilJoined(patient);

  // Keeps the audio context of whatever sound starts next, since the page itself offers no way to
  // ask for it. It must be in place before the call comes in, and it still starts the sound as
  // usual.
  await webKit.run(`
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function () {
      window.player = this.context;
      start.call(this);
    };`);
  await platform.push(patient, SocketEvents.videoChatToUser, {
    roomId: String(room.id),
    fromId: String(platform.account('nurse').id),
    from: 'Your nurse',
  } as never);
  await webKit.see('Your nurse');
  // `player` is unset until the first sound starts, hence the `?.`. A context that the browser
  // doesn't let play stays "suspended", so "running" shows that the ringing can be heard.
  await expect.poll(() => webKit.run('return window.player?.state')).toBe('running');
  await webKit.tap('Reject');
  await expect.poll(() => webKit.run('return window.player.state')).toBe('suspended');

  await webKit.driver.get(platform.url + roomPath(room));
  await webKit.type('Your message', 'Much better');
  await webKit.tap('Send');
  await webKit.see('Sent');
  expect(room.messages.at(-1)).toMatchObject({ text: 'Much better' });
  // This second text is never sent, so after the refresh it can come only from the saved draft.
  await webKit.type('Your message', 'But my arm');
  await webKit.driver.navigate().refresh();
  await webKit.see('But my arm');
});

test('who is taken out of a chat gets her text into the clipboard', async ({
  platform,
  webKit,
}) => {
  const room = addRoom(platform.world);
  await openSignedIn(webKit, platform, 'nurse', roomPath(room));
  await untilInRoom(platform, 'nurse', room);
  await webKit.type('Your message', 'Give 5 ml an hour');
  // Notes a text only after the real write has succeeded. A write that the browser refuses leaves
  // the list empty and fails the last check.
  await webKit.run(`
    const { clipboard } = navigator;
    const write = clipboard.writeText.bind(clipboard);
    window.copied = [];
    clipboard.writeText = (text) => write(text).then(() => { copied.push(text) });`);
  removeMember(platform, room, platform.account('nurse').id);
  await webKit.tap('Copy my text');
  await webKit.see('Messages');
  await expect.poll(() => webKit.run('return copied')).toEqual(['Give 5 ml an hour']);
});

test('in a private window, a photo that is on its way outlasts a reload', async ({
  platform,
  webKit,
}) => {
  const { driver } = webKit;
  const room = addRoom(platform.world);
  await openSignedIn(webKit, platform, 'nurse', roomPath(room));
  await webKit.shown('//*[@id="message-textarea"]');
  // Held before sending, so that the upload is still open when the page reloads.
  const slow = platform.faults.hold(ApiEndpoints.messageFileUpload);
  const photo = test.info().outputPath('leg.png');
  // WebDriver fills a file input with a path, so the photo that exists only in memory is first
  // written to disk.
  await writeFile(photo, filesNamed('leg.png')[0].buffer);
  await driver.findElement(By.css('app-attachment-menu input[type=file]')).sendKeys(photo);
  await webKit.type('Your message', 'My leg');
  await webKit.tap('Send');
  await webKit.see('Sending');
  await driver.navigate().refresh();
  // The upload is still held here, so the platform can't have supplied this message; it was kept
  // on the device.
  await webKit.see('My leg');
  slow.end();
  await webKit.see('Sent');
  // The `s` flag lets the dot cross a line break between the file's name and the text.
  expect(room.messages.at(-1)?.text).toMatch(/leg\.png.*My leg/s);
});

test('a document is signed from its link', async ({ platform, webKit }) => {
  const { driver } = webKit;
  withoutSavedSignatures({ platform });
  // The servers run in the test's own process, which stands still while they load what draws a document.
  // On a busy machine that took longer than the test waits for the page.
  await drawPage(onePagePdf('Any'), 1);
  sendDemoLinks(platform);
  await driver.get(linkTo(platform, RoutePaths.applessURLPathDoc));
  await expect.poll(() => codesSent(platform)).toHaveLength(1);
  await webKit.shown('//app-otp-input//input[1]');
  const boxes = await driver.findElements(By.css('app-otp-input input'));
  for (const [at, digit] of [...codesSent(platform)[0]].entries()) await boxes[at].sendKeys(digit);
  await webKit.type('Your date of birth', born);
  await webKit.tap('Verify');

  await webKit.shown('//app-view-document-page');
  await webKit.tap('Sign here');
  const pad = await webKit.shown('//*[@id="sign-pad"]');
  // Offsets count from the middle of the pad, with y growing downwards: the stroke starts at the
  // lower left, rises to 40 above the middle and falls to the lower right. Each move takes 100 ms,
  // so the pad sees a movement and not a jump.
  const at = (x: number, y: number) => ({ x, y, origin: pad as never, duration: 100 });
  await driver
    .actions()
    .move(at(-80, 20))
    .press()
    .move(at(0, -40))
    .move(at(80, 30))
    .release()
    .perform();
  await webKit.tap('Accept');
  await webKit.tap('Finish');
  await webKit.tap('Confirm signature');
  await webKit.see('has been submitted.');
  expect(platform.world.signatureRequests.at(-1)?.status).toBe('SIGNED');
});

test('a page that was left and comes back asks again', async ({ platform, webKit }) => {
  const { driver } = webKit;
  await openSignedIn(webKit, platform, 'nurse', '/user/profile');
  await webKit.type('Display name', ', your nurse');
  await driver.navigate().back();
  await webKit.tap('Leave without saving');
  // The entry before the profile is a JSON file and no page of the app, so going back leaves the
  // app's document altogether.
  await expect.poll(() => driver.getCurrentUrl()).toMatch(/en\.json$/);
  await driver.navigate().forward();
  // The driver's own keys don't reach a page that the browser has kept.
  const name = await webKit.field('Display name');
  // The unsaved text is still in the field, so the page was brought back as it was and not loaded
  // afresh.
  expect(await name.getAttribute('value')).toContain(', your nurse');
  // `insertText` raises input events as typing does, so the form notices the change. The timeout
  // lets this script return to the driver before the page is asked to go back.
  await webKit.run(
    `arguments[0].focus();
    document.execCommand('insertText', false, ' and friend');
    setTimeout(() => history.back());`,
    name,
  );
  await webKit.tap('Keep editing');
  expect(await driver.getCurrentUrl()).toContain('/user/profile');
});
