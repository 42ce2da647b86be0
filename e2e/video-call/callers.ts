/*
 * Extends the shared test with browsers that can take part in video calls, and offers the steps
 * and checks that such tests share. A device is a browser context with imitated cameras and a
 * microphone, and going online adds a signed-in user whose socket has joined. A script placed in
 * each context records the media tracks that the page opens, which is how a test later learns
 * whether a camera or microphone is still on. Picture and sound are judged inside the page, from
 * the video element of the other participant.
 */
import type { BrowserContext, Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { linksIn } from '../../local-platform/world/mailbox';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { answerAlert } from '../support/alerts';
import { prepareContext } from '../support/context';
import { openSignedIn } from '../support/session';
import { test as base, expect } from '../support/test';

interface Callers {
  /** A browser of its own, with cameras and a microphone. */
  newDevice(): Promise<Page>;
  /** One on which this user can be rung. */
  online(account: AccountName, path?: string): Promise<Page>;
}

/** The browser's imitated cameras show green, and its microphone beeps once a second. */
export const test = base.extend<Callers, { cameraPrompt: 'allow' | 'deny' }>({
  cameraPrompt: ['allow', { scope: 'worker', option: true }],
  launchOptions: [
    ({ launchOptions, cameraPrompt }, use) =>
      use({
        ...launchOptions,
        args: [
          ...(launchOptions.args ?? []),
          '--use-fake-device-for-media-stream=device-count=3',
          `--use-fake-ui-for-media-stream${cameraPrompt === 'deny' ? '=deny' : ''}`,
          // With the permissions below, calls then need no network.
          '--allow-loopback-in-peer-connection',
        ],
      }),
    { scope: 'worker' },
  ],
  // The function given to the test may be called repeatedly, so the contexts are collected and
  // closed together once the test is over.
  newDevice: async ({ browser, platform }, use) => {
    const contexts: BrowserContext[] = [];
    await use(async () => {
      const permissions = ['camera', 'microphone'];
      const context = await browser.newContext({ baseURL: platform.url, permissions });
      contexts.push(context);
      // This must come before the page is opened, because an init script runs only in documents
      // loaded after it was added.
      await context.addInitScript(keepTracks);
      await prepareContext(context);
      return context.newPage();
    });
    await Promise.all(contexts.map((context) => context.close()));
  },
  online: ({ newDevice, platform }, use) =>
    use(async (account, path) => {
      const page = await newDevice();
      await openSignedIn(page, platform, account, path);
      // Signing in does not wait for the socket. Without this line a call could be started before
      // the server is able to ring this user.
      await platform.sockets.untilJoined(platform.account(account));
      return page;
    }),
});

type WithTracks = Window & { openedTracks?: MediaStreamTrack[] };

/**
 * Playwright sends the source of this function to the browser, so it cannot use anything from the
 * module around it. Types are fine, as they are gone by then.
 */
function keepTracks(): void {
  const tracks: MediaStreamTrack[] = ((window as WithTracks).openedTracks = []);
  const devices = navigator.mediaDevices as MediaDevices | undefined;
  // Browsers leave mediaDevices undefined on pages that are not a secure context, and there is
  // nothing to wrap there.
  if (!devices) return;
  // The binding keeps the receiver: getUserMedia throws when it is called without its MediaDevices
  // object.
  const open = devices.getUserMedia.bind(devices);
  devices.getUserMedia = async (wanted) => {
    const stream = await open(wanted);
    tracks.push(...stream.getTracks());
    return stream;
  };
}

/** The labels of the cameras and microphones that are on. */
export function liveDevices(page: Page): Promise<string[]> {
  // Stopped tracks stay in the recorded list with the state 'ended', so the filter is what tells
  // the devices in use from those used before.
  return page.evaluate(() =>
    ((window as WithTracks).openedTracks ?? [])
      .filter(({ readyState }) => readyState === 'live')
      .map(({ label }) => label),
  );
}

/** The path of a chat in which calls start without the question for a link. */
export function chatOf(platform: RunningPlatform, ...accounts: AccountName[]): string {
  switchOff(platform.world, ConfigKeys.enableApplessVideoChat);
  // The first account creates the room and writes its message; the others become members.
  const [createdBy, ...memberIds] = accounts.map((name) => platform.account(name).id);
  const room = addRoom(platform.world, { createdBy, memberIds }, [
    { fromId: createdBy, text: 'Shall we talk?' },
  ]);
  return `${RoutePaths.chatRoom}/${room.id}`;
}

export function press(page: Page, name: string): Promise<void> {
  return page.getByRole('button', { name, exact: true }).click();
}

export async function startCall(page: Page): Promise<void> {
  // The message that chatOf put into the room shows that the chat has loaded before the button is
  // pressed.
  await expect(page.getByText('Shall we talk?')).toBeVisible();
  await press(page, 'Start a video call');
}

/** Answers with the nurse in her call, and the patient's link into it. */
export async function callByLink(online: Callers['online'], platform: RunningPlatform) {
  const { world } = platform;
  const chat = chatOf(platform, 'nurse', 'patient');
  // This has to follow chatOf, which switches the same setting off.
  switchOn(world, ConfigKeys.enableApplessVideoChat);
  const nurse = await online('nurse', chat);
  await startCall(nurse);
  await answerAlert(nurse, /^By link/);
  // The patient's mail is read only once the call exists in the world, as it is read a single time
  // and not polled.
  await expect.poll(() => world.videoCalls.size).toBe(1);
  const links = world.mailbox.of(platform.account('patient')).flatMap(linksIn);
  return { nurse, link: links.find((url) => url.includes('/videoAppless'))! };
}

export function overlay(page: Page) {
  return page.locator('app-video-call');
}

/**
 * The user's own tile is left out, so a check cannot pass on the picture of the viewer's own
 * camera.
 */
function videoOf(page: Page, name: string) {
  return page.locator('.video-tile:not(.own)', { hasText: name }).locator('video');
}

export async function expectPicture(page: Page, of: string, colour = 'green'): Promise<void> {
  const shown = () =>
    videoOf(page, of).evaluate((video: HTMLVideoElement) => {
      // The width is 0 until the video has its first picture. The poll below then simply asks
      // again.
      if (!video.videoWidth) return 'nothing';
      const canvas = new OffscreenCanvas(1, 1).getContext('2d')!;
      // A corner: figures move in the middle.
      canvas.drawImage(video, 4, video.videoHeight - 12, 8, 8, 0, 0, 1, 1);
      // The 8 by 8 patch is shrunk to one pixel. With 0, 200, 50 the sum of 250 is not black, and
      // 200 is more than 0 + 50 + 40, so it counts as green.
      const [red, green, blue] = canvas.getImageData(0, 0, 1, 1).data;
      if (red + green + blue < 30) return 'black';
      return green > red + blue + 40 ? 'green' : 'other';
    });
  await expect.poll(shown).toBe(colour);
}

/** The highest sample of two seconds, from 0 to 1. */
export function loudness(page: Page, of: string): Promise<number> {
  return videoOf(page, of).evaluate(async (video: HTMLVideoElement) => {
    const audio = new AudioContext();
    // At 48 kHz this buffer holds about 0.68 seconds. Reading it every 50 ms makes the stretches
    // overlap, so a short beep is not missed between two readings.
    const analyser = new AnalyserNode(audio, { fftSize: 32_768 });
    audio.createMediaStreamSource(video.srcObject as MediaStream).connect(analyser);
    const samples = new Float32Array(analyser.fftSize);
    let peak = 0;
    // A peak of 0.5 ends the measurement early, so a loud result is quick and only a quiet one
    // takes the full two seconds.
    while (audio.currentTime < 2 && peak < 0.5) {
      await new Promise((resolve) => setTimeout(resolve, 50));
      analyser.getFloatTimeDomainData(samples);
      peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), peak);
    }
    await audio.close();
    return peak;
  });
}

export async function expectIdle(page: Page): Promise<void> {
  await expect(overlay(page)).toBeHidden();
  // A hidden overlay does not prove that the camera is off, so the recorded tracks have to end as
  // well.
  await expect.poll(() => liveDevices(page)).toEqual([]);
}
