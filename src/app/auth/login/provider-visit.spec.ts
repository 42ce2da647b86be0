/*
 * Runs a visit to a provider from start to return and checks which returns endVisit accepts. Cases
 * build the return address from the state beginVisit handed out, so a matching state, a foreign
 * one and a missing one can be told apart.
 */
import { beginVisit, endVisit } from './provider-visit';

describe('endVisit', () => {
  afterEach(() => {
    sessionStorage.clear();
    localStorage.clear();
  });

  it.each<[string, (sent: string) => object, boolean]>([
    ['its state', (sent) => ({ code: 'c', url: `vorabel://sso?code=c&state=${sent}` }), true],
    ['it in the fragment', (sent) => ({ code: 'c', url: `vorabel://sso#state=${sent}` }), true],
    ['no state', () => ({ code: 'c', url: 'vorabel://sso?code=c' }), true],
    ["a stranger's state", () => ({ code: 'c', url: 'vorabel://sso?code=c&state=x' }), false],
    ['no code', (sent) => ({ code: '', url: `vorabel://sso?state=${sent}` }), false],
    ['a refusal', () => ({ code: '', url: '/login?error=access_denied' }), true],
    ['nothing', () => ({}), false],
  ])('judges a return with %s', (_, returned, isAccepted) => {
    expect(endVisit(returned(beginVisit()))).toBe(isAccepted);
  });

  it('knows only by its state who comes back after the phone has ended the app', () => {
    const url = `vorabel://sso?code=c&state=${beginVisit()}`;
    // With the session store empty, a return without state has nothing to vouch for it. The
    // refusal leaves the localStorage copy in place, so the next call can still match it.
    sessionStorage.clear();
    expect(endVisit({ code: 'c', url: 'vorabel://sso?code=c' })).toBe(false);
    expect(endVisit({ code: 'c', url })).toBe(true);
  });

  it('takes one return a visit, and none without', () => {
    const returned = { code: 'c', url: '/login?code=c' };
    expect(endVisit(returned)).toBe(false);
    beginVisit();
    expect([endVisit(returned), endVisit(returned)]).toEqual([true, false]);
  });
});
