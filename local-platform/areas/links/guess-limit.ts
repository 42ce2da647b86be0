import { nowInSeconds } from '../../world/clock';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';

declare module '../../world/world' {
  interface World {
    /** By person: when somebody with a link of theirs gave a wrong code or detail. */
    wrongGuesses: Map<number, number[]>;
  }
}

export const maxGuesses = 5;
/** As long as a code lasts. */
const windowSeconds = 300;

const tooMany = 'There were too many wrong tries. Please wait five minutes, then try again.';

/**
 * Counted by person, not by code or link: new codes are to be had for the asking.
 * @param check answers with what is wrong, if anything
 */
export function limitGuesses(
  world: World,
  { id }: Person,
  check: () => string | undefined,
): string | undefined {
  const now = nowInSeconds();
  const recent = (world.wrongGuesses.get(id) ?? []).filter((time) => time > now - windowSeconds);
  if (recent.length >= maxGuesses) return tooMany;
  const problem = check();
  world.wrongGuesses.set(id, problem ? [...recent, now] : recent);
  return problem;
}
