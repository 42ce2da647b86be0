import { Service, inject } from '@angular/core';
import { SharedService } from '../state/shared-service';
import { countWaiting } from '../storage/waiting-messages';

export interface MessageOutbox {
  /** What the user has written and the server has not taken yet. */
  count(): number;
  /** Tries once more to send it, and gives up after a few seconds. */
  sendLast(): Promise<void>;
}

/** Has the pages in the user's other tabs save what they can. */
export interface OtherTabs {
  save(): Promise<unknown> | undefined;
}

/** What the end of a session would cost the user. */
@Service()
export class UnsentMessages {
  private readonly shared = inject(SharedService);

  /** The area that sends messages puts itself here. Until it runs, only the stores can tell. */
  outbox: MessageOutbox = {
    count: () => countWaiting(this.shared.userData()?.userId),
    sendLast: async () => undefined,
  };

  /** Set once a session has started. */
  otherTabs?: OtherTabs;
}
