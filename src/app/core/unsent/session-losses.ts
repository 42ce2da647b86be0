import { Service, inject } from '@angular/core';
import { SharedService } from '../state/shared-service';
import { draftTexts } from './drafts';
import { UnsavedInput } from './unsaved-input';
import type { UnsavedInputInTabs } from './unsaved-input-in-tabs';
import { countUnsent } from './unsent-messages';

export interface MessageOutbox {
  /** What the user has written and the server has not taken yet. */
  count(userId?: number | string): number;
  /** Tries once more to send it, and gives up after a few seconds. */
  sendLast(): Promise<void>;
}

/** What the end of a session would cost the user. */
@Service()
export class SessionLosses {
  private readonly shared = inject(SharedService);
  private readonly unsaved = inject(UnsavedInput);

  /** The area that sends messages puts itself here. Until it runs, only the stores can tell. */
  outbox: MessageOutbox = {
    count: countUnsent,
    sendLast: async () => undefined,
  };

  /** Set once a session has started. */
  otherTabs?: UnsavedInputInTabs;

  /**
   * @param userId whose session it was, where none runs
   * @param page `null` leaves out what the page in view asks about by itself
   */
  inThisTab({
    userId = this.shared.userData()?.userId,
    page,
  }: { userId?: number | string; page?: null } = {}) {
    const hasLostInput = this.unsaved.holdsInput(page) || draftTexts(userId).length > 0;
    return { unsent: this.outbox.count(userId), hasLostInput };
  }
}
