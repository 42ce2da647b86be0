import { Service, inject } from '@angular/core';
import { SharedService } from '../state/shared-service';
import { keptMessages } from '../storage/kept-drafts';
import { countWaiting } from '../storage/waiting-messages';
import { UnsavedInput } from '../ui/unsaved-input';
import type { InputInTabs } from './input-in-tabs';

export interface MessageOutbox {
  /** What the user has written and the server has not taken yet. */
  count(userId?: number | string): number;
  /** Tries once more to send it, and gives up after a few seconds. */
  sendLast(): Promise<void>;
}

/** What the end of a session would cost the user. */
@Service()
export class UnsentMessages {
  private readonly shared = inject(SharedService);
  private readonly unsaved = inject(UnsavedInput);

  /** The area that sends messages puts itself here. Until it runs, only the stores can tell. */
  outbox: MessageOutbox = {
    count: countWaiting,
    sendLast: async () => undefined,
  };

  /** Set once a session has started. */
  otherTabs?: InputInTabs;

  /**
   * In this tab.
   * @param userId whose session it was, where none runs
   * @param page `null` leaves out what the page in view asks about by itself
   */
  losses({
    userId = this.shared.userData()?.userId,
    page,
  }: { userId?: number | string; page?: null } = {}) {
    const hasLostInput = this.unsaved.holdsInput(page) || keptMessages(userId).length > 0;
    return { unsent: this.outbox.count(userId), hasLostInput };
  }
}
