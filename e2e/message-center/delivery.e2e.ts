import type { Page } from '@playwright/test';
import { findRoom } from '../../local-platform/areas/messaging/rooms';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { storageKeys } from '../../src/app/core/constants/storage-keys';
import { expect, openPiece, test } from '../support/gallery';

// As the gallery's writer has them: five messages at each confirmation and five at each cut.
const roomIds = [1001, 1002, 1005];
const total = 1000;
const perConnection = 10;

const moments = ['before it is stored', 'during a resend', 'before its acknowledgement'] as const;

/** Stands between the app and the socket server, and cuts each of the first connections once. */
async function cutConnections(page: Page, count: number): Promise<string[]> {
  const cuts: string[] = [];
  await page.routeWebSocket(/socket\.io/, (app) => {
    const server = app.connectToServer();
    if (cuts.length >= count) return;
    const moment = moments[cuts.length % moments.length];
    const doomedText = `"data":"#${cuts.length * perConnection + 3}"`;
    let doomedId: string | undefined;
    let isCut = false;
    const cut = () => {
      isCut = true;
      cuts.push(moment);
      void Promise.all([app.close(), server.close()]);
    };
    app.onMessage((frame) => {
      const text = String(frame);
      if (isCut) return;
      if (text.includes(doomedText)) {
        if (moment === 'before it is stored') return cut();
        doomedId = /"uniqueId":"([^"]+)"/.exec(text)?.[1];
      }
      server.send(frame);
      // Only a resend asks for an answer, whose number stands before the event's name.
      const isResend = new RegExp(`^42\\d+\\["${SocketEvents.userMessagetoServer}"`).test(text);
      if (moment === 'during a resend' && isResend) cut();
    });
    server.onMessage((frame) => {
      if (isCut) return;
      const isDoomed = doomedId && String(frame).includes(doomedId);
      if (moment === 'before its acknowledgement' && isDoomed) cut();
      else app.send(frame);
    });
  });
  return cuts;
}

test('1,000 messages pass 100 cut connections: none lost, none doubled, all in order', async ({
  page,
  platform,
}) => {
  const rooms = roomIds.map((id) => findRoom(platform.world, id)!);
  rooms.forEach((room) => (room.messages = []));
  const cuts = await cutConnections(page, 100);
  await openPiece(page, 'message-sender/busy');

  await expect(page.locator('output')).toHaveText(`${total} acknowledged`, { timeout: 100_000 });
  expect(cuts).toHaveLength(100);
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
