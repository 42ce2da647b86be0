/*
 * Checks which tiles appear for a set of switched-on centers and what their news says for given
 * counts. Both functions are pure, so the tests call them directly with plain values and need no
 * Angular setup.
 */
import { ConfigKeys } from '../../core/constants/config-keys';
import { homeTiles } from './home-tiles';
import { tileNews } from './tile-news';

const { enableMsgCenter, enableFormCenter, enableEduCenter, enableDocCenter } = ConfigKeys;
const { enableScheduleCenter } = ConfigKeys;

describe('homeTiles', () => {
  it.each([
    [
      [enableMsgCenter, enableFormCenter, enableEduCenter, enableDocCenter, enableScheduleCenter],
      [['message-center', 'form-center'], ['edu-center', 'doc-center'], ['schedule-center']],
    ],
    // Without education the profile takes its place, so there is always a tile.
    [[], [['profile-center']]],
    [
      [enableFormCenter, enableDocCenter],
      [['form-center'], ['profile-center', 'doc-center']],
    ],
  ])('offers what is switched on: %s', (on, expected) => {
    // Only the ids are compared, but the nesting is kept, so a tile in the wrong row fails as well
    // as a missing one.
    const rows = homeTiles((key) => (on as ConfigKeys[]).includes(key));
    expect(rows.map((row) => row.map(({ id }) => id))).toEqual(expected);
  });
});

describe('tileNews', () => {
  it('says nothing while a count is on its way', () => {
    // Forms and documents are left out rather than set to 0, which is how a count that has not
    // arrived looks.
    const news = tileNews({ unreadMessages: 2 });
    expect(news['message-center']).toEqual([
      { text: 'LABELS.COUNT_UNREAD', count: 2, isWaiting: true },
    ]);
    expect(news['form-center']).toBeUndefined();
    expect(news['doc-center']).toBeUndefined();
  });

  it('tells what waits from what is there', () => {
    // The form total is 1 + 2 + 3 + 4 = 10. No document is pending, so that phrase is dropped and
    // only the total of 3 remains.
    const news = tileNews({
      unreadMessages: 0,
      forms: { pending: 1, completed: 2, archived: 3, draft: 4 },
      documents: { totalPendingCount: 0, totalSignedCount: 2, totalArchiveCount: 1 },
    });
    expect(news).toEqual({
      'message-center': [{ text: 'LABELS.NOTHING_UNREAD' }],
      'form-center': [
        { text: 'LABELS.COUNT_IN_DRAFT', count: 4, isWaiting: true },
        { text: 'LABELS.COUNT_FOR_OTHERS', count: 1 },
        { text: 'LABELS.COUNT_IN_ALL', count: 10 },
      ],
      'doc-center': [{ text: 'LABELS.COUNT_IN_ALL', count: 3 }],
    });
    // For a patient, pending forms and drafts are added up: 1 + 0 gives the 1 that waits, out of 3
    // in all.
    const forms = { pending: 1, completed: 2, archived: 0, draft: 0 };
    expect(tileNews({ isPatient: true, forms })['form-center']).toEqual([
      { text: 'LABELS.COUNT_FOR_YOU', count: 1, isWaiting: true },
      { text: 'LABELS.COUNT_IN_ALL', count: 3 },
    ]);
  });
});
