/*
 * Checks which fields `merge` takes from the user, which from the latest record, and when it asks
 * before saving. Questions is replaced by a stub, so a test sees what was asked and sets the
 * answer. The first two tests merge through `mergeWith`; the others save several times with one
 * ConcurrentChanges, because it remembers the user's own changes by the `loaded` object. The
 * identity of that object counts there, not its content.
 */
import { TestBed } from '@angular/core/testing';
import { ConcurrentChanges } from './concurrent-changes';
import { type DeedQuestion, Questions } from './questions';

const loaded = { city: 'Bostn', zip: '02118', line1: '' };
const labels = { city: 'City', zip: 'ZIP code' };

/**
 * `latest` names only what differs from `loaded`. The input lacks the ZIP code, which counts as
 * unchanged.
 */
function mergeWith(latest: Partial<typeof loaded>, answer = false, changedBy?: string) {
  const asked: (string | undefined)[] = [];
  const ask = ({ message }: DeedQuestion) => {
    asked.push(message);
    return Promise.resolve(answer);
  };
  TestBed.configureTestingModule({
    providers: [{ provide: Questions, useValue: { ask } }],
  });
  const form = { loaded, input: { city: 'Boston' }, latest: { ...loaded, ...latest }, labels };
  const saved = TestBed.inject(ConcurrentChanges).merge({ ...form, changedBy });
  return saved.then((record) => ({ record, asked }));
}

it('saves unasked what undoes nothing', async () => {
  const record = { ...loaded, city: 'Boston', zip: '02119' };
  expect(await mergeWith({ zip: '02119' })).toEqual({ record, asked: [] });
});

it('tells what a save would undo, and saves only if the user says so', async () => {
  const refused = await mergeWith({ city: 'Salem <b>' });
  expect(refused.record).toBeUndefined();
  // The value is shown as markup, so a stored `<b>` has to arrive escaped.
  expect(refused.asked).toEqual([expect.stringContaining('City: Salem &lt;b&gt;')]);

  // `mergeWith` configures the module again, which TestBed refuses once something was injected.
  TestBed.resetTestingModule();
  expect((await mergeWith({ city: 'Salem' }, true)).record).toEqual({ ...loaded, city: 'Boston' });
});

it('knows what the user has saved already where the answer to that was lost', async () => {
  const ask = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: Questions, useValue: { ask } }] });
  const changes = TestBed.inject(ConcurrentChanges);
  const save = (city: string, stored: Partial<typeof loaded>) =>
    changes.merge({ loaded, input: { ...loaded, city }, latest: { ...loaded, ...stored }, labels });
  await save('Bosten', { zip: '02119' });
  // The ZIP code is a colleague's, and stays.
  const [zip, city] = ['02119', 'Boston'];
  // The stored 'Bosten' differs from the loaded 'Bostn', but it is what the first save sent, so it
  // counts as the user's own and may be replaced unasked.
  expect(await save(city, { city: 'Bosten', zip })).toEqual({ ...loaded, city, zip });
  // The input equals the loaded record again. Only the memory of 'Boston' shows that the user
  // takes a change back.
  expect(await save(loaded.city, { city, zip })).toEqual({ ...loaded, zip });
  expect(ask).not.toHaveBeenCalled();
  // The user never sent 'Salem', so replacing it needs a question.
  await save('Boston', { city: 'Salem' });
  expect(ask).toHaveBeenCalled();
});

it('knows it of both records of a form that saves two', async () => {
  const ask = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: Questions, useValue: { ask } }] });
  const changes = TestBed.inject(ConcurrentChanges);
  const save = (record: typeof loaded, city: string, stored: string) =>
    changes.merge({
      loaded: record,
      input: { ...record, city },
      latest: { ...record, city: stored },
      labels,
    });
  const other = { ...loaded, line1: '1 Pier' };
  // Both first saves come before both second ones: remembering the second record must not push out
  // the first.
  for (const record of [loaded, other]) await save(record, 'Bosten', loaded.city);
  for (const record of [loaded, other]) await save(record, 'Boston', 'Bosten');
  expect(ask).not.toHaveBeenCalled();
});

it("leaves a colleague's value, though the user had saved the same one and taken it back", async () => {
  const ask = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: Questions, useValue: { ask } }] });
  const changes = TestBed.inject(ConcurrentChanges);
  const save = (before: typeof loaded, input: Partial<typeof loaded>, latest = { ...before }) =>
    changes.merge({ loaded: before, input, latest, labels });
  const boston = { ...loaded, city: 'Boston' };
  await save({ ...loaded }, { city: 'Boston' });
  // A second form, filled after the first save, takes the city back. Each form gets its own copy,
  // as a fresh record from the server would be.
  await save({ ...boston }, { city: loaded.city });
  const again = { ...loaded };
  // For this new object nothing is remembered, so the stored 'Boston' is a colleague's. The user
  // left the city alone, so it stays.
  expect(await save(again, { ...loaded, zip: '02119' }, boston)).toMatchObject({ city: 'Boston' });
  expect(ask).not.toHaveBeenCalled();
  await save(again, { city: 'Salem' }, boston);
  expect(ask).toHaveBeenCalled();
});
