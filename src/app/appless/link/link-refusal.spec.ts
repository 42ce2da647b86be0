/*
 * Follows a link from its query parameters to the text that a refusal shows. The table of replies
 * passes through normaliseReply first, so it covers both how each flow's answer is unwrapped and
 * which rule of linkRefusal then applies.
 */
import type { TokenFlow } from './flows';
import { linkRefusal } from './link-refusal';
import { readLink } from './read-link';
import { normaliseFailure, normaliseReply, type WireReply } from './verification-reply';

describe('readLink', () => {
  // Only the middle part is decoded, so the other two are fillers. `atob` accepts the missing
  // padding.
  const tokenWith = (claims: object) => `a.${btoa(JSON.stringify(claims)).replace(/=/g, '')}.c`;

  // An id wins over a token. `unreadable` has no second part, so decoding gives null, yet the link
  // stays a token link.
  it.each([
    ['forms', { id: '7', token: 't' }, { kind: 'notification' }],
    ['forms', { token: 'unreadable' }, { kind: 'token', isCampaignForm: false }],
    ['forms', { token: tokenWith({ isCampaign: '1' }) }, { isCampaignForm: true }],
    ['message', { token: 't' }, { kind: 'broken' }],
    ['general', { token: 't' }, { kind: 'broken' }],
  ] as const)('reads %s with %j', (flow, query, expected) => {
    expect(readLink(flow, query)).toMatchObject(expected);
  });
});

describe('linkRefusal', () => {
  // The `download` case finds its status only after `data` is unwrapped. In the `user-consent`
  // case the 404 is read from `responseStatus`.
  it.each<[TokenFlow, WireReply | null, string]>([
    ['message', { data: { userSessionData: { status: 505, message: 'Closed' } } }, 'Closed'],
    ['forms', { status: 505 }, 'ERROR_MESSAGES.INVALID_APPLESS_TOKEN'],
    ['forms', { userId: 1, tenantId: '' }, 'ERROR_MESSAGES.INVALID_APPLESS_TOKEN'],
    ['forms', null, 'ERROR_MESSAGES.INVALID_APPLESS_TOKEN'],
    ['forms', { message: 'No', userData: { message: 'Moved' } }, 'Moved'],
    ['document', { userData: { code: 401 }, error: { message: 'Too late' } }, 'Too late'],
    ['download', { data: { status: 4 } }, 'VALIDATION_MESSAGES.ACCOUNT_DISABLED_CONTACT'],
    [
      'user-consent',
      { status: { code: 404 } },
      'ERROR_MESSAGES.INVALID_APPLESS_TOKEN_USER_CONSENT',
    ],
  ])('words the %s reply %j', (flow, wire, message) => {
    expect(linkRefusal({ flow, isCampaignForm: false }, normaliseReply(flow, wire)).message).toBe(
      message,
    );
  });

  it("gives a campaign's own words, without a popover", () => {
    // Already in normalised form. Without the campaign flag the same reply would give the flow's
    // `invalidText`.
    const reply = { status: 400, tokenExpire: false, message: 'Over' };
    expect(linkRefusal({ flow: 'forms', isCampaignForm: true }, reply)).toMatchObject({
      message: 'Over',
    });
  });

  it('does not blame the link for a lost connection', () => {
    // An `Error` becomes a string here, which linkRefusal takes for a failure on the way.
    const failure = normaliseFailure('visit-view', new TypeError('Failed to fetch'));
    expect(linkRefusal({ flow: 'visit-view', isCampaignForm: false }, failure).message).toBe(
      'ERROR_MESSAGES.TECHNICAL_DIFFICULTY_TRY_AGAIN',
    );
  });
});
