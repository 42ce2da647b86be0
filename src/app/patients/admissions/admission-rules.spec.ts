/*
 * Checks which message key explains an empty admission list, and which facts of an admission a
 * patient gets to see.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { admissionFacts, noDataText } from './admission-rules';

const { all, custom, lastThreeMonth } = AppConstants.filterSelectedOptions;

describe('the rules of admissions', () => {
  // Two spaces count as no search, so the period decides there, while a real text outranks it.
  it.each([
    ['ab', lastThreeMonth, '_SEARCH'],
    ['  ', lastThreeMonth, '_DATE_FILTER_LAST_NINETY_DAYS'],
    ['', custom, '_DATE_FILTER'],
    ['', all, ''],
  ])('explains an empty list for the search "%s" and the period %i', (text, option, reason) => {
    expect(noDataText(text, option)).toBe(`ADMISSION.MESSAGES.NO_ADMISSIONS_AVAILABLE${reason}`);
  });

  it('keeps the outside id and the site from patients', () => {
    const admission = {
      lineOfService: 'Nursing',
      externalAdmissionId: 'EXT-1',
      mrn: 'A-1',
      status: 'Active',
      startDate: '2024-12-30T00:00:00Z',
      siteName: 'Eastgate',
    };
    const values = (isForPatient: boolean) =>
      admissionFacts(admission, isForPatient).map(({ value }) => value);
    // The exact match shows that both clinic rows are gone and not merely blank. The last value is
    // the end date, which this admission lacks.
    expect(values(true)).toEqual(['Nursing', 'A-1', 'Active', '12/30/2024', '']);
    expect(values(false)).toEqual(expect.arrayContaining(['EXT-1', 'Eastgate']));
  });
});
