/*
 * Takes one nurse through thirty pseudo-random steps in two tabs of the same browser context. The
 * steps act on a page and at the same time update a plain model, which holds a draft and the sent
 * texts for each room, while a Tab records the room that its page is in. After each step both
 * message boxes must match the model, and at the end the rooms' messages must match what was sent.
 */
import type { Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import type { Room } from '../../local-platform/areas/messaging/rooms';
import { demoAccounts } from '../../local-platform/world/people';
import { expect, test } from '../support/test';
import { messageBox, tapSend } from './composer-box';
import { changeRoom, enterRoom, leaveRoom, roomPath } from './room-page';

const { patient } = demoAccounts;

interface Tab {
  page: Page;
  room: Room;
}

/** The same walk each time. This seed leads through every step, in both tabs. */
function walkOf(seed: number) {
  let state = seed;
  return <T>(list: readonly T[]): T => {
    // The product stays below 2^53, so it is exact, and a seed of 0 would stay 0 for good.
    state = (state * 48_271) % 2_147_483_647;
    return list[Math.floor((state / 2_147_483_647) * list.length)];
  };
}

test('who writes in two tabs finds each word in exactly one place', async ({ page, platform }) => {
  test.slow();
  const rooms = ['It beeps', 'Good morning'].map((text) =>
    addRoom(platform.world, {}, [{ fromId: patient, text }]),
  );
  const written = new Map(rooms.map((room) => [room, { draft: '', sent: [] as string[] }]));
  await enterRoom(page, platform, 'nurse', rooms[0]);
  const other = await page.context().newPage();
  await other.goto(roomPath(rooms[0]));
  const tabs: Tab[] = [page, other].map((one) => ({ page: one, room: rooms[0] }));

  const choose = walkOf(2_486_566);
  const steps = {
    type: async ({ page, room }: Tab, at: number) => {
      // The keyboard types into whatever has the focus, so the box must have regained it after the
      // step before.
      await expect(messageBox(page)).toBeFocused();
      await page.keyboard.type(`word${at} `);
      written.get(room)!.draft += `word${at} `;
    },
    send: async ({ page, room }: Tab) => {
      const { draft, sent } = written.get(room)!;
      await tapSend(page);
      if (draft) sent.push(draft.trim());
      written.get(room)!.draft = '';
    },
    back: async ({ page, room }: Tab) => {
      await leaveRoom(page);
      await changeRoom(page, room);
    },
    otherRoom: async (tab: Tab) => {
      tab.room = rooms.find((room) => room !== tab.room)!;
      await changeRoom(tab.page, tab.room);
    },
    reload: ({ page }: Tab) => page.reload(),
  };
  for (let at = 0; at < 30; at++) {
    const tab = choose(tabs);
    const { type, ...others } = steps;
    // Typing is two of six entries, so about every third step adds to a draft.
    const step = choose([type, type, ...Object.values(others)]);
    await test.step(`${at}: ${step.name} in tab ${tabs.indexOf(tab)}`, async () => {
      await step(tab, at);
      for (const { page, room } of tabs) {
        const text = written.get(room)!.draft.trim();
        await expect(messageBox(page)).toHaveText(text);
      }
    });
  }
  for (const [room, { sent }] of written) {
    // The first message is the patient's own from the setup, so it is left out.
    await expect
      .poll(() => room.messages.slice(1).map(({ text }) => text.replace('&nbsp;', '')))
      .toEqual(sent);
  }
});
