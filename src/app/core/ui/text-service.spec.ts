/*
 * Checks how TextService looks up texts and how it gets them when the network fails. A stubbed
 * fetch deals out prepared answers in order, and fake timers let the pauses between tries pass at
 * once.
 */
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../state/shared-service';
import { TextService } from './text-service';

/**
 * The places are written with and without blanks inside the braces, and both must be filled.
 */
const file = {
  GENERAL: { PATIENT: 'Patient', CAREGIVER: 'Carer' },
  MESSAGES: { LEFT: '{{ min }} min {{sec}} s left', DEEP: { ONE: 'One' } },
};

function stubFetch(...answers: (Response | Error)[]) {
  const fetch = vi.fn((_url: string, _options: RequestInit) => {
    // One answer for each call. An Error rejects like a lost connection, and so does every call
    // after the list has run out.
    const answer = answers.shift();
    return answer instanceof Response ? Promise.resolve(answer) : Promise.reject(answer);
  });
  vi.stubGlobal('fetch', fetch);
  return fetch;
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function load(texts: TextService): Promise<void> {
  const loaded = texts.load();
  // Between start and await: with the clock faked, a load that pauses before its next try would
  // never end by itself.
  await vi.runAllTimersAsync();
  await loaded;
}

// Covers a zero, which must not count as missing, and "$&", which String.replace would by itself
// swap for the matched text. A key that leads to a group or to nothing comes back as it is.
it.each<[string, Record<string, unknown> | undefined, string]>([
  ['MESSAGES.DEEP.ONE', undefined, 'One'],
  ['MESSAGES.LEFT', { min: 0, sec: '$&' }, '0 min $& s left'],
  ['MESSAGES.LEFT', { min: 1 }, '1 min {{sec}} s left'],
  ['Dr. Lee is away', undefined, 'Dr. Lee is away'],
  ['MESSAGES.GONE', {}, 'MESSAGES.GONE'],
  ['MESSAGES', undefined, 'MESSAGES'],
])('translates %s with %j', (key, params, expected) => {
  const texts = TestBed.inject(TextService);
  texts.use(file);
  expect(texts.translate(key, params)).toBe(expected);
});

it('names patients and caregivers in the shared state as soon as the texts are there', async () => {
  stubFetch(Response.json(file));
  await TestBed.inject(TextService).load();
  expect(TestBed.inject(SharedService).caregiverLabel()).toBe('Carer');
});

it('starts without a network on the copy that the browser keeps', async () => {
  const fetch = stubFetch(new TypeError('offline'), Response.json(file));
  const texts = TestBed.inject(TextService);
  // Awaited without moving the clock, so the kept copy must be tried right after the failure, with
  // no pause.
  await texts.load();
  expect(fetch.mock.lastCall?.[1]).toMatchObject({ cache: 'force-cache' });
  expect(texts.translate('GENERAL.PATIENT')).toBe('Patient');
});

it('starts with words after a moment without a network', async () => {
  stubFetch(new TypeError('offline'), new TypeError('offline'), Response.json(file));
  const texts = TestBed.inject(TextService);
  await load(texts);
  expect(texts.translate('GENERAL.PATIENT')).toBe('Patient');
});

it('starts even when there are no texts at all, and fetches them at the next chance', async () => {
  // A status of 500 resolves instead of rejecting, and must count as a failure all the same.
  stubFetch(new Response('', { status: 500 }), new TypeError('offline'), new TypeError('offline'));
  const texts = TestBed.inject(TextService);
  await load(texts);
  expect(texts.translate('GENERAL.PATIENT')).toBe('GENERAL.PATIENT');

  // A new stub counts from zero: the first load fetches, the second finds the texts there and does
  // not.
  const fetch = stubFetch(Response.json(file));
  await texts.load();
  await texts.load();
  expect(texts.translate('GENERAL.PATIENT')).toBe('Patient');
  expect(fetch).toHaveBeenCalledOnce();
});
