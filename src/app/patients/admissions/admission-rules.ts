/*
 * Turns admission data into what the screens need: a page for the list, a formatted day, the
 * reason for an empty list and the facts of one admission. The functions keep no state; toPage
 * stands between the service's reply and the paged list.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import { AdmissionRecord } from '../../core/people/admission-choice';
import { Page } from '../../shared-ui/paged-list/paged-list';
import { Fact } from '../../shared-ui/fact-list/fact-list-component';
import { AdmissionSearchReply } from './admission-service';

const { custom, lastThreeMonth } = AppConstants.filterSelectedOptions;

/** @throws for the reply that stands for a failed request */
export function toPage({ content, page }: AdmissionSearchReply): Page<AdmissionRecord> {
  // The missing page object marks the failure, not the empty content: { content: [] } throws,
  // while the same content with a totalElements of 0 gives an empty page.
  if (!page) throw new Error('The admissions could not be fetched.');
  return { rows: content, total: page.totalElements };
}

export function admissionDay(date: string | null | undefined): string {
  return formatCalendarDay(date, AppConstants.dateFormat.mmddyyyy);
}

/** The key of the text that says why there are no admissions. */
export function noDataText(searchText: string, dateOption: number): string {
  // The search is checked first, so "ab" within the last three months is explained by the search.
  // A period with no text of its own, such as all, ends at the plain key.
  if (isPresent(searchText)) return 'ADMISSION.MESSAGES.NO_ADMISSIONS_AVAILABLE_SEARCH';
  if (dateOption === lastThreeMonth) {
    return 'ADMISSION.MESSAGES.NO_ADMISSIONS_AVAILABLE_DATE_FILTER_LAST_NINETY_DAYS';
  }
  return dateOption === custom
    ? 'ADMISSION.MESSAGES.NO_ADMISSIONS_AVAILABLE_DATE_FILTER'
    : 'ADMISSION.MESSAGES.NO_ADMISSIONS_AVAILABLE';
}

/** @param isForPatient leaves out what only the clinic needs */
export function admissionFacts(admission: Partial<AdmissionRecord>, isForPatient: boolean): Fact[] {
  // Returns an array so that the result can be spread: an empty one removes the row with its
  // label, where a blank value would leave a labelled row behind.
  const forClinic = (fact: Fact) => (isForPatient ? [] : [fact]);
  return [
    { label: 'ADMISSION.LABELS.LINE_OF_BUSINESS', value: admission.lineOfService },
    ...forClinic({ label: 'ADMISSION.LABELS.ADMISSION_ID', value: admission.externalAdmissionId }),
    { label: 'ADMISSION.LABELS.ADMISSION_MRN', value: admission.mrn },
    { label: 'ADMISSION.LABELS.ADMISSION_STATUS', value: admission.status },
    { label: 'LABELS.START_DATE', value: admissionDay(admission.startDate) },
    { label: 'LABELS.END_DATE', value: admissionDay(admission.endDate) },
    ...forClinic({ label: 'LABELS.ADMISSION_SITE', value: admission.siteName }),
  ];
}
