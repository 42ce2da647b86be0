import { nowInSeconds } from '../../world/clock';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';

declare module '../../world/world' {
  interface World {
    /** By person: when somebody with a link of theirs gave a wrong code or detail. */
    wrongGuesses: Map<number, number[]>;
    /** By person: when a code went out because somebody with a link of theirs asked for it. */
    codesAskedFor: Map<number, number[]>;
  }
}

export const maxGuesses = 5;
/** As long as a code lasts. */
const guessSeconds = 300;

/** Whoever opens all their links of a day one after the other stays below it. */
export const maxCodes = 10;
const codeSeconds = 1800;

const tooManyGuesses = 'There were too many wrong tries. Please wait five minutes, then try again.';
const tooManyCodes =
  'We have sent many codes in a short time. Please wait half an hour, then open your link again.';

function recent(times: Map<number, number[]>, { id }: Person, seconds: number): number[] {
  const since = nowInSeconds() - seconds;
  return (times.get(id) ?? []).filter((time) => time > since);
}

/**
 * Counted by person, not by code or link: new codes are to be had for the asking.
 * @param check answers with what is wrong, if anything
 */
export function limitGuesses(
  { wrongGuesses }: World,
  person: Person,
  check: () => string | undefined,
): string | undefined {
  const earlier = recent(wrongGuesses, person, guessSeconds);
  if (earlier.length >= maxGuesses) return tooManyGuesses;
  const problem = check();
  wrongGuesses.set(person.id, problem ? [...earlier, nowInSeconds()] : earlier);
  return problem;
}

/** Counts a code that is about to be sent, or says why it is not: who asks may be a stranger. */
export function limitCodes({ codesAskedFor }: World, person: Person): string | undefined {
  const earlier = recent(codesAskedFor, person, codeSeconds);
  if (earlier.length >= maxCodes) return tooManyCodes;
  codesAskedFor.set(person.id, [...earlier, nowInSeconds()]);
  return undefined;
}
