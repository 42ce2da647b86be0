/*
 * Checks which rows stay on offer after an item is finished, and where the window of thirty days
 * begins. The form and the document share the id 57, so a filter that went by the id alone would
 * drop both and fail here.
 */
import { mapDocumentData, mapFormData, ofLast30Days } from './home-items';
import { nextItemOffer } from './next-item';

describe('nextItemOffer', () => {
  const pending = [mapFormData({ id: 57 }, 'form', 0), mapDocumentData({ id: 57 }, 'document')];

  it.each([
    ['form', '', '1 more document(s)', 'MESSAGES.SUBMISSION_IS_SAVED'],
    ['DOCUMENT', 'SIGNED', '1 more form(s)', 'MESSAGES.DOCUMENT_ALREADY_SIGNED'],
    [
      'FORM',
      'cancelled',
      '1 more form(s) and 1 more document(s)',
      'MESSAGES.FORM_ALREADY_CANCELLED',
    ],
  ] as const)('after %s leaves out only the row of that kind', (type, status, more, header) => {
    // "FORM" in capitals removes no row, so both kinds are counted, while "DOCUMENT" does remove
    // the document.
    expect(nextItemOffer({ type, id: '57', status }, pending)).toMatchObject({ more, header });
  });

  it('offers nothing after the last item', () => {
    expect(nextItemOffer({ type: 'form', id: 57 }, pending.slice(0, 1))).toBeUndefined();
  });
});

describe('ofLast30Days', () => {
  it('keeps the whole of the thirtieth day, and no row without a date', () => {
    // The empty time parses to NaN, which the mapper turns into no date. The first row is 00:05 on
    // the first day that counts, although "now" is 14:00.
    const rows = ['2026-11-26T00:05', '2026-11-25T23:55', ''].map((time, id) =>
      mapFormData({ id, created_date: Date.parse(time) / 1000 }, 'completedForm', id),
    );
    expect(ofLast30Days(rows, new Date('2026-12-26T14:00')).map(({ id }) => id)).toEqual([0]);
  });
});
