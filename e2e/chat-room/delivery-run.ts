import { expect, type Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import type { RunningPlatform } from '../../local-platform/start';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { enterRoom, loadAllPages, messageTexts, untilInRoom } from './room-page';

const writers = ['nurse', 'patient'] as const;
const timeout = 30_000;

/**
 * Two people write to each other while the connection is cut again and again, ten messages a cut.
 * Throws unless the server and both screens end with each message once, in one order.
 */
export async function writeThroughCuts(
  platform: RunningPlatform,
  pages: Record<(typeof writers)[number], Page>,
  cuts: number,
): Promise<{ messages: number; resent: number }> {
  const { faults, sockets, world } = platform;
  const room = addRoom(world);
  const written = { nurse: [] as string[], patient: [] as string[] };
  const everybody = (act: (who: (typeof writers)[number]) => Promise<unknown>) =>
    Promise.all(writers.map(act));
  const write = (count: number) =>
    everybody((who) => {
      const texts = Array.from({ length: count }, (_, n) => `${who} ${written[who].length + n}`);
      written[who].push(...texts);
      return pages[who].locator('#message-textarea').evaluate(send, texts);
    });
  const loseAnswers = () => [
    faults.swallowEvent(SocketEvents.updateUserMessage),
    faults.swallowAcknowledgement(SocketEvents.userMessagetoServer),
    faults.swallowEvent(SocketEvents.userMessage),
  ];
  const losses = [
    () => [],
    () => [faults.swallowEvent(SocketEvents.userMessagetoServer)],
    loseAnswers,
  ];
  const emitted = () => platform.receivedEvents(SocketEvents.userMessagetoServer).length;

  await everybody((who) => enterRoom(pages[who], platform, who, room));
  for (let cut = 0; cut < cuts; cut++) {
    // The cut comes in full flow, before the server has the messages, or before it can say so.
    const lose = losses[cut % losses.length];
    const lost = lose();
    const known = emitted();
    await write(3);
    if (lose === loseAnswers)
      await expect.poll(emitted, { intervals: [5], timeout }).toBeGreaterThan(known);
    const before = sockets.rooms.clientsIn(room.id);
    sockets.drop();
    // By the connections: on a busy machine the next ones may be there already.
    const left = () => sockets.rooms.clientsIn(room.id).filter((one) => before.includes(one));
    await expect.poll(left, { intervals: [5] }).toEqual([]);
    lost.forEach((fault) => fault.end());
    await write(2);
    await everybody((who) => untilInRoom(platform, who, room));
  }

  const messages = cuts * 10;
  const stored = () => room.messages.map(({ text }) => text);
  await expect.poll(stored, { timeout }).toHaveLength(messages);
  await everybody(async (who) => {
    expect(stored().filter((text) => text.startsWith(who))).toEqual(written[who]);
    await expect(async () => {
      await loadAllPages(pages[who]);
      expect(await messageTexts(pages[who]).allTextContents()).toEqual(stored());
      expect(await pages[who].getByText('Sending').count()).toBe(0);
    }).toPass({ timeout });
  });
  return { messages, resent: emitted() - messages };
}

/** In the page: quicker than anybody types, so that messages are in flight when the cut comes. */
async function send(box: HTMLElement, texts: string[]): Promise<void> {
  for (const text of texts) {
    box.textContent = text;
    box.dispatchEvent(new Event('input', { bubbles: true }));
    await new Promise(requestAnimationFrame);
    document.querySelector<HTMLElement>('button[aria-label="Send"]')!.click();
    await new Promise(requestAnimationFrame);
  }
}
