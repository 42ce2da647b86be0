/*
 * Plays random but repeatable sessions against a small simulated server and checks that the list
 * ends up with the rows the server holds. Requests wait in a queue until answer releases them, so
 * removals, further pages and refreshes can fall between a request and its reply. The three
 * variants differ in how the server finds the start of a page and whether it tells a total.
 */
import { Subject } from 'rxjs';
import { Page, PagedList } from './paged-list';

interface Row {
  id: number;
}

/** The same numbers for the same seed, from 0 to 1. */
function numbersFrom(seed: number): () => number {
  // The remainder taken below stays under 2 ** 31, so a result stays under 1 and, times a length,
  // gives a valid index.
  let state = seed * 7919;
  return () => (state = (state * 1_103_515_245 + 12_345) % 2 ** 31) / 2 ** 31;
}

/** Scrolls, refreshes and removes rows while answers come early or late, then scrolls to the end. */
function run(seed: number, ways: { isByPage: boolean; hasTotal: boolean }) {
  const next = numbersFrom(seed);
  const pageSize = 4;
  // Array.from cuts the fraction off, which makes 0 to 19 rows.
  let stored = Array.from({ length: next() * 20 }, (_, id): Row => ({ id }));
  let waiting: (() => void)[] = [];
  const list = new PagedList<Row, string>({
    pageSize,
    idOf: ({ id }) => id,
    fetchPage: ({ page, offset }) => {
      const reply = new Subject<Page<Row>>();
      const start = ways.isByPage ? page * pageSize : offset;
      const read = () => ({
        rows: stored.slice(start, start + pageSize),
        ...(ways.hasTotal && { total: stored.length }),
      });
      // The server has read the page long before the answer comes, or only just.
      const early = next() < 0.5 && read();
      // An early page is fixed at the request and may still hold rows removed since; a late one is
      // read when the reply goes out.
      waiting.push(() => reply.next(early || read()));
      return reply;
    },
  });
  const answer = () => {
    // The queue is emptied first, because a reply can make the list ask again at once. That new
    // request then waits for the next round.
    const due = waiting;
    waiting = [];
    due.forEach((reply) => reply());
  };
  const remove = () => {
    const row = list.rows()[Math.floor(next() * list.rows().length)];
    // Compares objects, not ids, so it relies on the list handing out the very rows it was given.
    // From an empty list row is undefined and nothing goes.
    stored = stored.filter((one) => one !== row);
    if (row) list.remove(row.id);
  };
  // answer stands here twice, so it is drawn two times in five.
  const acts = [answer, answer, remove, () => void list.loadMore(), () => void list.refresh()];

  void list.load('');
  for (let act = 0; act < 30; act++) acts[Math.floor(next() * acts.length)]();
  // Goes on until no reply is owed and the list offers no further page.
  while (waiting.length || list.status() === 'more') {
    answer();
    void list.loadMore();
  }
  return { seed, shown: list.rows(), stored };
}

it.each([
  ['by page', { isByPage: true, hasTotal: false }],
  ['by offset', { isByPage: false, hasTotal: false }],
  ['by offset, with a total', { isByPage: false, hasTotal: true }],
])('a list %s ends with all that is stored, whatever was removed meanwhile', (_way, ways) => {
  const runs = Array.from({ length: 500 }, (_, seed) => run(seed + 1, ways));
  // Compares the ids in order. A failure prints the runs that differ, with the seed to replay
  // them.
  expect(runs.filter(({ shown, stored }) => String(ids(shown)) !== String(ids(stored)))).toEqual(
    [],
  );
});

function ids(rows: readonly Row[]): number[] {
  return rows.map(({ id }) => id);
}
