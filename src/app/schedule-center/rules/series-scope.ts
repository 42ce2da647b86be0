import { AppConstants } from '../../core/constants/app-constants';

const { single, series } = AppConstants.editType;

/** For a question about a visit that repeats: the alert answers with an `editType`, or false. */
export const seriesScopeButtons = [
  { text: 'BUTTONS.CANCEL' },
  { text: 'BUTTONS.ONLY_THIS_VISIT', value: single },
  { text: 'BUTTONS.ALL', value: series, class: 'warn-btn' },
];
