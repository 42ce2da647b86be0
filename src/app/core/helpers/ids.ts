import { isPresent } from './blank';

/** Servers send one id as a number here and as text there: compare by `isSameId`. */
export type Id = number | string;

let lastTick = 0;

/**
 * The clock in milliseconds, but never the same value twice: files sent together would otherwise
 * share an id and replace each other. Full seconds are skipped, since they all give the same digits.
 */
function nextTick(): number {
  lastTick = Math.max(Date.now(), lastTick + 1);
  if (lastTick % 1000 === 0) lastTick += 1;
  return lastTick;
}

function segment(): string {
  const tick = BigInt(nextTick());
  // Whole-number arithmetic: as a floating-point number two neighbours could round to the same digits.
  return (65536n * (1n + tick * (tick % 1000n))).toString(15).slice(2);
}

/** An id with the outline of a UUID; every layout but 2 gives one short segment. */
export function generateUniqueId(layout = 2): string {
  if (layout !== 2) return segment();
  const groups = [2, 1, 1, 1, 3];
  return groups.map((size) => Array.from({ length: size }, segment).join('')).join('-');
}

/** The id of one sending of a form, which ends in the form's own. */
export function guidCreate(formId: Id, socketClientId?: string): string {
  const client = isPresent(socketClientId) ? socketClientId.replaceAll('_', '') : randomHex(8);
  return [segment(), client, randomHex(7), formId].join('-');
}

function randomHex(digits: number): string {
  const bytes = crypto.getRandomValues(new Uint8Array(digits));
  return Array.from(bytes, (byte) => (byte % 16).toString(16)).join('');
}

/** The local id of a message or file until the server gives it one of its own, which has no "-". */
export function createMessageUniqueId(roomId: Id, userId: Id): string {
  return `002-${roomId}-${userId}-${Date.now()}-${generateUniqueId(1)}`;
}

/** A missing id equals nothing. */
export function isSameId(one: unknown, other: unknown): boolean {
  return isPresent(one) && String(one) === String(other);
}
