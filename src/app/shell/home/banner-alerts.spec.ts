/*
 * Tests the two pure functions behind the home page's banners: one picks, sorts and prepares them
 * for a reader, the other applies a live event to the list. Each case changes only the fields it
 * is about and takes the rest from a common banner.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { BannerAlert, formatBannerData, withBannerEvent } from './banner-alerts';

const { removeStatus } = AppConstants;

const banner = (own: Partial<BannerAlert>): BannerAlert => ({
  bannerid: 1,
  subject: 'Snow',
  description: '%3Cp%3ELate%3C/p%3E',
  alert_type: 'info',
  start_date_formated: '2026-12-01',
  branchesToShow: [5],
  assignedSites: '7,9',
  ...own,
});
/**
 * Matches the common banner above: organisation 5 is listed, and of the sites 7 and 9 the reader
 * has 7. One shared site is enough.
 */
const reader = { tenantId: 5, siteIds: [7] };
const shown = (banners: BannerAlert[]) => formatBannerData(banners, reader);

describe('formatBannerData', () => {
  // The texts '15' and '9,17' contain the characters 5 and 7, so a search within the text would
  // wrongly find them. They must be compared as whole numbers.
  it.each<[string, Partial<BannerAlert>, number]>([
    ['for this organisation and site', {}, 1],
    ['for several organisations, as text', { branchesToShow: '3,5' }, 1],
    ['for organisation 15, not 5', { branchesToShow: '15' }, 0],
    ['for another site', { assignedSites: '9,17' }, 0],
    ['for nobody', { assignedSites: '' }, 0],
  ])('picks what is meant for the reader: %s', (_case, own, count) =>
    expect(shown([banner(own)])).toHaveLength(count),
  );

  it('puts the newest first, and of the same day those whose kind comes last', () => {
    // Banners 2, 3 and 4 start later than 1 and go ahead of it. Among them 'warning' sorts after
    // 'error', so in reverse order 3 leads, and 2 and 4 tie and keep their order: 3, 2, 4, 1.
    const list = [
      banner({ bannerid: 1, start_date_formated: '2026-12-01' }),
      banner({ bannerid: 2, start_date_formated: '2026-12-03', alert_type: 'error' }),
      banner({ bannerid: 3, start_date_formated: '2026-12-03', alert_type: 'warning' }),
      banner({ bannerid: 4, start_date_formated: '2026-12-03', alert_type: 'error' }),
    ];
    expect(shown(list).map(({ bannerid }) => bannerid)).toEqual([3, 2, 4, 1]);
  });

  // Lengths of exactly 30 and 50 still fit; one character more in either is enough.
  it.each([
    [30, 50, false],
    [31, 5, true],
    [5, 51, true],
  ])('with a subject of %i and a text of %i there is more to show: %s', (subject, text, more) => {
    const [only] = shown([banner({ subject: 's'.repeat(subject), description: 't'.repeat(text) })]);
    expect(only.showMore).toBe(more);
  });

  it('bears a banner without words', () => {
    const empty = { subject: null, description: null } as unknown as Partial<BannerAlert>;
    expect(shown([banner(empty)])[0]).toMatchObject({ message: '', showMore: false });
  });
});

describe('withBannerEvent', () => {
  // One id is text and the other a number, as either may occur, so events have to match them by
  // value.
  const list = [banner({ bannerid: '1' }), banner({ bannerid: 2 })];
  const changed = banner({ bannerid: 1, subject: 'Ice' });

  // A changed banner moves to the end of the list and does not keep its place. An event without a
  // record removes the banner just as a takedown does, while one without an id gives undefined,
  // which differs from an empty list.
  it.each([
    ['changed', { bannerId: 1, status: 'active', data: [changed] }, [list[1], changed]],
    ['taken down', { bannerId: '1', status: removeStatus, data: [changed] }, [list[1]]],
    ['without a record', { bannerId: 2, data: null }, [list[0]]],
    ['about nothing', { bannerId: '' }, undefined],
    ['empty', undefined, undefined],
  ])('follows an event: %s', (_case, event, expected) =>
    expect(withBannerEvent(list, event)).toEqual(expected),
  );
});
