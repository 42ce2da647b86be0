/**
 * Leaves out a call that comes while another one still runs. What a tap opens takes a moment to
 * appear, and many people tap twice.
 */
export function oneAtATime<Given extends unknown[]>(
  run: (...given: Given) => Promise<void>,
): (...given: Given) => Promise<void> {
  let running: Promise<void> | undefined;
  return (...given) => (running ??= run(...given).finally(() => (running = undefined)));
}
