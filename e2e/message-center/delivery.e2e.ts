import { findRoom } from '../../local-platform/areas/messaging/rooms';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { expect, openPiece, test } from '../support/gallery';

// As the gallery's writer has them: five messages at each confirmation and five at each cut.
const roomIds = [1001, 1002, 1005];
const total = 1000;

declare const cuts: string[];

/** Runs in the page, below the socket client: it cuts each of the first connections once. */
function cutConnections(count: number): void {
  const moments = ['before it is stored', 'during a resend', 'before its acknowledgement'];
  const made: string[] = [];
  const offered = new Set<string>();
  class CutSocket extends WebSocket {
    private readonly moment = made.length < count ? moments[made.length % moments.length] : '';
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
      if (isDoomed && this.moment === 'before it is stored') this.cut();
      if (this.isCut) return;
      super.send(frame);
      if (isDoomed && this.moment === 'before its acknowledgement') {
        this.doomedId = id;
      }
      if (isResend && this.moment === 'during a resend') this.cut();
    }

    private cut(): void {
      if (this.isCut) return;
      this.isCut = true;
      made.push(this.moment);
      this.close();
    }
  }
  Object.assign(globalThis, { WebSocket: CutSocket, cuts: made });
}

test('1,000 messages pass 100 cut connections: none lost, none doubled, all in order', async ({
  page,
  platform,
}) => {
  test.slow();
  const rooms = roomIds.map((id) => findRoom(platform.world, id)!);
  rooms.forEach((room) => (room.messages = []));
  await page.addInitScript(cutConnections, 100);
  await openPiece(page, 'message-sender/busy');

  await expect(page.locator('output')).toHaveText(`${total} acknowledged`, { timeout: 300_000 });
  expect(await page.evaluate(() => cuts)).toHaveLength(100);
  const written = Array.from({ length: total }, (_, index) => `#${index + 1}`);
  rooms.forEach(({ messages }, turn) => {
    const ofRoom = written.filter((_, index) => index % rooms.length === turn);
    expect(messages.map(({ text }) => text)).toEqual(ofRoom);
  });
  // The cuts did their work: the server was offered messages that it had already.
  expect(platform.receivedEvents(SocketEvents.userMessagetoServer).length).toBeGreaterThan(
    total + 33,
  );
  const queues = await page.evaluate(
    (key) => [localStorage.getItem(key), sessionStorage.getItem(key)],
    storageKeys.failedMessages,
  );
  expect(queues).toEqual(['{}', '{}']);
});
