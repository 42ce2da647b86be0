/**
 * With LATE=1 whatever passes between app and servers comes up to two seconds late, as it may on any
 * real network. A test that fails then counts on an order which nobody keeps, or has found a fault.
 */
const isLate = process.env['LATE'] === '1';
const longestMs = 2000;

/** Most come at once, or the tests would take hours. */
export function passNetwork(): Promise<void> | undefined {
  const delay = longestMs * Math.random() ** 12;
  return isLate ? new Promise((arrive) => setTimeout(arrive, delay)) : undefined;
}

/** One way of a connection, on which nothing overtakes what went before. */
export function openWay(): (deliver: () => void) => void {
  let last: Promise<unknown> = Promise.resolve();
  return (deliver) => {
    if (isLate) last = Promise.all([last, passNetwork()]).then(deliver);
    else deliver();
  };
}
