import { AppConstants } from '../../core/constants/app-constants';

const { single, series } = AppConstants.editType;

/** What a question about a visit that repeats offers. The answer is an `editType`. */
export const seriesScope = {
  choices: [
    { text: 'BUTTONS.ONLY_THIS_VISIT', answer: single },
    { text: 'BUTTONS.ALL', answer: series },
  ],
  refusal: 'BUTTONS.CANCEL',
};
