/*
 * Pins down how a notification becomes a page: readDeepLink gets the link out of the received
 * text, and deepLinkTarget turns its state and parameters into a path with optional data.
 */
import { deepLinkTarget } from './deep-link-target';
import { readDeepLink } from './deep-links';

/**
 * Milliseconds, with 900 left over on purpose: the visit paths expect 1798300000, so the seconds
 * are cut off and not rounded up.
 */
const now = 1_798_300_000_900;

// A missing parameter leads to the list page instead of a broken detail address. Slashes and
// question marks are escaped, as in T%2F1, but '..' would pass through URL encoding unchanged and
// climb a level, so it leads to the list too.
it.each([
  ['group-chat', { targetID: '12' }, '/message-center/messages/active/chat/12'],
  ['group-chat', {}, '/message-center/messages/active'],
  ['group-chat', null, '/message-center/messages/active'],
  ['forms-center', { targetID: '12' }, '/form-center/pending-forms'],
  ['document-center', {}, '/document-center'],
  ['delivery-center', { Ticketnumber: 'T/1', uid: 7 }, '/delivery-center/delivery-details/T%2F1/7'],
  ['delivery-center', { Ticketnumber: 'T1' }, '/delivery-center'],
  ['schedule-center', { targetID: 55 }, '/schedule-center/visits/view/55/1798300000'],
  ['schedule-center', { targetID: '../9?x' }, /visits\/view\/\.\.%2F9%3Fx\/1798300000$/],
  ['schedule-center', { targetID: '..' }, '/schedule-center/visits'],
  ['schedule-center', {}, '/schedule-center/visits'],
])('leads %s with %j to %s', (state, stateParams, path) => {
  const target = deepLinkTarget({ state, stateParams }, now);
  expect(target?.path).toEqual(typeof path === 'string' ? path : expect.stringMatching(path));
});

// Plain objects inherit __proto__, so a bare lookup by state would find something there; it has to
// count as unknown, like inventory.
it.each(['', 'inventory', '__proto__'])('leads nowhere from "%s"', (state) => {
  expect(deepLinkTarget({ state, stateParams: { targetID: '1' } }, now)).toBeUndefined();
});

it('tells the visit page which visit it is, and to stand alone', () => {
  const link = { state: 'schedule-center', stateParams: { targetID: '55' } };
  expect(deepLinkTarget(link, now)?.data).toEqual({ visitKey: '55', disableCalendarView: true });
});

const link = { state: 'forms-center' };

// The link may be an object, a JSON text inside the JSON, or part of data that was encoded twice.
// Text that is not JSON gives undefined and does not throw.
it.each([
  [JSON.stringify({ pushDeepLink: link }), link],
  [JSON.stringify({ pushDeepLink: JSON.stringify(link) }), link],
  [JSON.stringify(JSON.stringify({ pushDeepLink: link })), link],
  [JSON.stringify({ other: 1 }), undefined],
  ['null', undefined],
  ['You have a message', undefined],
])('reads the link out of %s', (data, expected) => {
  expect(readDeepLink(data)).toEqual(expected);
});
