/*
 * Adds two finished conversations to the demo world, dated back from today and already archived by
 * some of those who took part.
 */
import type { DemoChat } from '../areas/messaging/demo-chats';
import { addDemoChat } from '../areas/messaging/demo-rooms';
import type { World } from '../world/world';
import { kenji, nadia, priya, tom } from './cast';

const chats: DemoChat[] = [
  {
    daysAgo: 8,
    subject: 'Visit notes for billing',
    siteIds: [7],
    lines: [
      [tom, "Could you send last week's visit notes for Mr. O'Neill? Billing closes today."],
      [nadia, 'They went out by fax a minute ago, three pages.'],
      [tom, 'I have them, thank you.'],
    ],
    archivedBy: [tom, nadia],
  },
  {
    daysAgo: 10.5,
    lines: [
      [kenji, 'I have a dentist appointment at the time of my visit. Can we move it?'],
      [tom, 'Of course. Priya will come at 3 pm instead.'],
    ],
    memberIds: [priya],
    archivedBy: [tom],
  },
];

export function addArchivedChats(world: World): void {
  // The numbers follow the position in the list, 1301 and 1302, so a chat inserted before another
  // shifts the later ones.
  chats.forEach((chat, index) => addDemoChat(world, 1301 + index, chat));
}
