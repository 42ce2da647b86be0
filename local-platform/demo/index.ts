import { sendDemoLinks } from '../areas/links/demo-links';
import type { Platform } from '../platform';
import { addArchivedChats } from './archived-chats';
import { addPaperwork } from './paperwork';
import { addRounds } from './rounds';

/**
 * What `npm start` adds to the seeds, so that each demo account has work in its lists. The seeds
 * stay small, since tests count their rows. Runs once the platform listens.
 */
export function fillDemo(platform: Platform): void {
  addArchivedChats(platform.world);
  addPaperwork(platform.world);
  addRounds(platform.world);
  sendDemoLinks(platform);
}
