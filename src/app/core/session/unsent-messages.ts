import { Service } from '@angular/core';
import { countWaiting } from '../storage/waiting-messages';

export interface MessageOutbox {
  /** What the user has written and the server has not taken yet. */
  count(): number;
  /** Tries once more to send it, and gives up after a few seconds. */
  sendLast(): Promise<void>;
}

/** What the end of a session would cost the user. */
@Service()
export class UnsentMessages {
  /** The area that sends messages puts itself here. Until it runs, only the stores can tell. */
  outbox: MessageOutbox = { count: countWaiting, sendLast: async () => undefined };
}
