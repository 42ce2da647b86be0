import type { ClientEvent, ServerEvent } from '../../src/app/core/socket/socket-protocol';
import type { Incoming } from './incoming';
import { Answer } from './route';
import { errorBody } from './servers';

/** Something that a test has put in the way of a call; it lasts until it is ended. */
export interface Fault {
  end(): void;
}

/** A call that waits for its answer. */
export interface HeldCall extends Fault {
  readonly hasArrived: Promise<void>;
}

type Reply = () => Promise<Answer>;
type Effect = (call: Incoming, reply: Reply) => Promise<Answer | null>;

type SocketPacket = 'event' | 'acknowledgement';

/** Decides by the first value of an event. */
type IsLost = (value: unknown) => boolean;

/** Status of an answer that never comes: the server hangs up instead. */
export const hangUp = 0;

/**
 * Status of an answer that is cut off on its way. Unlike after `hangUp`, where nothing had come yet,
 * no browser sends the call once more by itself.
 */
export const cutOff = -1;

/**
 * Whether a call is the one that a test names: by its endpoint as the app's table has it, by its
 * GraphQL operation, or by the end of its path (for the app's own files). "PUT visits/{visitKey}"
 * leaves its other methods alone.
 */
export function isCall(what: string, call: Incoming): boolean {
  return (
    call.endpoint === what ||
    `${call.method} ${call.endpoint}` === what ||
    call.operation === what ||
    call.path.endsWith(`/${what.replace(/^\//, '')}`)
  );
}

export class Faults {
  private readonly effects = new Map<Fault, { what: string; effect: Effect }>();
  private readonly losses = new Set<{ packet: SocketPacket; name: string; isLost: IsLost }>();

  /** The call is answered with this status and body, by default with the server's own error. */
  fail(what: string, status: number, body?: unknown): Fault {
    return this.add(what, async (call) => {
      const text = `The local platform was told to answer this call with ${status}.`;
      return new Answer(status, body ?? errorBody(call.server, status, text));
    });
  }

  /** The call waits until the fault is ended, and is answered as usual then. */
  hold(what: string): HeldCall {
    let [arrive, release] = [() => {}, () => {}];
    const hasArrived = new Promise<void>((resolve) => (arrive = resolve));
    const released = new Promise<void>((resolve) => (release = resolve));
    const wait = () => {
      arrive();
      return released.then(() => null);
    };
    return Object.assign(
      this.add(what, wait, () => release()),
      { hasArrived },
    );
  }

  /**
   * The server does what the next such call asks for, but the app never hears so: nothing comes, or
   * the error of that status.
   */
  loseReply(what: string, status = cutOff): Fault {
    const fault = this.add(what, async ({ server }, reply) => {
      fault.end();
      await reply();
      return new Answer(status, errorBody(server, status, 'Something broke after the work.'));
    });
    return fault;
  }

  /** The socket event is lost on its way, to the server or from it: always, or with some values only. */
  swallowEvent(name: ClientEvent | ServerEvent, isLost?: IsLost): Fault {
    return this.addLoss('event', name, isLost);
  }

  /** The server handles the socket event, but the client never hears so. */
  swallowAcknowledgement(name: ClientEvent): Fault {
    return this.addLoss('acknowledgement', name);
  }

  swallows(packet: SocketPacket, name: string, value?: unknown): boolean {
    return [...this.losses].some(
      (loss) => loss.packet === packet && loss.name === name && loss.isLost(value),
    );
  }

  /** What the faults make of a call: an answer in place of the server's own, or nothing. */
  async meet(call: Incoming, reply: Reply): Promise<Answer | null> {
    for (const { what, effect } of [...this.effects.values()]) {
      const answer = isCall(what, call) ? await effect(call, reply) : null;
      if (answer) {
        return answer;
      }
    }
    return null;
  }

  private addLoss(packet: SocketPacket, name: string, isLost: IsLost = () => true): Fault {
    const loss = { packet, name, isLost };
    this.losses.add(loss);
    return { end: () => void this.losses.delete(loss) };
  }

  private add(what: string, effect: Effect, atEnd?: () => void): Fault {
    const fault: Fault = {
      end: () => {
        this.effects.delete(fault);
        atEnd?.();
      },
    };
    this.effects.set(fault, { what, effect });
    return fault;
  }
}
