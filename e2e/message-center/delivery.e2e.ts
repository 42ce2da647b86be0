import { findRoom } from '../../local-platform/areas/messaging/rooms';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { expect, openPiece, test } from '../support/gallery';
import { storedFiles } from '../whole/leftovers';

// As the gallery's writer has them: five messages at each confirmation and five at each cut.
const roomIds = [1001, 1002, 1005];
const total = 1000;

const moments = {
  usual: ['before it is stored', 'during a resend', 'before its acknowledgement'],
  reload: 'by a reload',
  sessionEnd: 'with its session',
  signOut: 'by a sign-out',
};
/** Which cuts come with something worse. The next is none during a resend: the page knows of none. */
const reloads = [10, 31, 52, 73, 94];
const sessionEnds = [22, 47, 79];
const signOuts = [35, 64];

interface Plan {
  count: number;
  moments: typeof moments;
  reloads: number[];
  sessionEnds: number[];
  signOuts: number[];
}

const isText = (text: string) => text.startsWith('#');

declare function endSession(): Promise<void>;

/** Runs in the page, below the socket client: it cuts each of the first connections once. */
function cutConnections({ count, moments, reloads, sessionEnds, signOuts }: Plan): void {
  // The window's name is all that outlives both a reload and a sign-out.
  const made: string[] = JSON.parse(window.name || '[]');
  const nextMoment = () => {
    if (reloads.includes(made.length)) return moments.reload;
    if (sessionEnds.includes(made.length)) return moments.sessionEnd;
    if (signOuts.includes(made.length)) return moments.signOut;
    return made.length < count ? moments.usual[made.length % moments.usual.length] : '';
  };
  const [, duringResend, beforeAcknowledgement] = moments.usual;
  const offered = new Set<string>();

  class CutSocket extends WebSocket {
    private readonly moment = nextMoment();
    /** The fourth of the ten messages that are written for each connection. */
    private readonly doomedText = `"data":"#${made.length * 10 + 4}"`;
    private doomedId?: string;
    private isCut = false;

    constructor(url: string) {
      super(url);
      this.addEventListener('message', (event) => {
        if (this.doomedId && String(event.data).includes(this.doomedId)) this.cut();
        if (this.isCut) event.stopImmediatePropagation();
      });
    }

    override send(frame: string): void {
      const isDoomed = frame.includes(this.doomedText);
      const id = /"userMessagetoServer".*"uniqueId":"([^"]+)"/.exec(frame)?.[1];
      const isResend = !!id && offered.has(id);
      if (id) offered.add(id);
      const isCutLater = [duringResend, beforeAcknowledgement].includes(this.moment);
      if (isDoomed && !isCutLater) this.cut();
      if (this.isCut) return;
      super.send(frame);
      if (isDoomed && this.moment === beforeAcknowledgement) this.doomedId = id;
      if (isResend && this.moment === duringResend) this.cut();
    }

    private cut(): void {
      if (this.isCut) return;
      this.isCut = true;
      made.push(this.moment);
      window.name = JSON.stringify(made);
      if (this.moment === moments.reload) location.reload();
      else if (this.moment === moments.sessionEnd) void endSession();
      else if (this.moment === moments.signOut) dispatchEvent(new Event('signout'));
      else this.close();
    }
  }
  Object.assign(globalThis, { WebSocket: CutSocket });
}

test('1,000 messages pass 100 cuts, reloads and ended sessions: none doubled, none lost unsaid', async ({
  page,
  platform,
}) => {
  test.slow();
  const nurse = platform.account('nurse');
  const rooms = roomIds.map((id) => findRoom(platform.world, id)!);
  rooms.forEach((room) => (room.messages = []));
  await page.exposeFunction('endSession', () => {
    platform.sessions.expire(nurse);
    platform.sockets.disconnect(({ user }) => user === nurse);
  });
  await page.addInitScript(cutConnections, { count: 100, moments, reloads, sessionEnds, signOuts });
  await openPiece(page, 'message-sender/busy');

  const output = page.locator('output');
  await expect(output).toContainText(`${total} written, 0 waiting`, { timeout: 300_000 });
  const cuts: string[] = JSON.parse(await page.evaluate(() => window.name));
  expect(cuts).toHaveLength(100);
  const written = Array.from({ length: total }, (_, index) => `#${index + 1}`);
  let missing = total;
  rooms.forEach(({ messages }, turn) => {
    const stored = messages.map(({ text }) => text);
    const ofRoom = written.filter((_, index) => index % rooms.length === turn);
    expect(stored.filter(isText)).toEqual(ofRoom.filter((text) => stored.includes(text)));
    // No other message waits for a photo.
    const photos = stored
      .filter((text) => !isText(text))
      .map((text) => /> (#\d+) </.exec(text)?.[1]);
    expect(ofRoom).toEqual(expect.arrayContaining(photos));
    expect(new Set(photos).size).toBe(photos.length);
    expect(photos.length).toBeGreaterThan(10);
    missing -= stored.length;
  });
  // Only the end of a session takes messages with it, those of its last moments, and a reload a photo
  // that is not stored yet. Both say so.
  const told = Number(/(\d+) lost/.exec((await output.textContent())!)?.[1]);
  expect(missing).toBeLessThanOrEqual(told);
  expect(told).toBeLessThanOrEqual((sessionEnds.length + signOuts.length) * 30);
  // The cuts did their work: the server was offered messages that it had already.
  expect(platform.receivedEvents(SocketEvents.userMessagetoServer).length).toBeGreaterThan(
    total + 33,
  );
  const queues = await page.evaluate(
    (key) => [localStorage.getItem(key), sessionStorage.getItem(key)],
    storageKeys.failedMessages,
  );
  expect(queues).toEqual(['{}', '{}']);
  await expect.poll(() => storedFiles(page)).toBe(0);
});
