/*
 * Defines the values of a feedback form together with the plain functions that judge them. The
 * page keeps one such record, asks isTyped before the user leaves and isComplete before sending,
 * and shows the key from fileProblem beside a picked file. Nothing here keeps state, so the
 * functions can be called in any order.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import { extensionOf } from '../../core/helpers/files';
import { feedbackConstants } from './feedback-constants';

export interface Feedback {
  feedbackType: string;
  feedbackSubject: string;
  feedbackDescription: string;
  contactMethod: string;
  /** Text, so that a leading 0 stays. */
  contactNumber: string;
}

export const emptyFeedback: Feedback = {
  feedbackType: feedbackConstants.defaultFeedbackType,
  feedbackSubject: '',
  feedbackDescription: '',
  contactMethod: feedbackConstants.defaultFeedbackMethod,
  contactNumber: '',
};

export function wantsCall({ contactMethod }: Pick<Feedback, 'contactMethod'>): boolean {
  return contactMethod === feedbackConstants.contactPhone;
}

/** Whether there is anything to lose: what can be chosen is chosen again at once. */
export function isTyped({
  feedbackSubject,
  feedbackDescription,
  contactNumber,
}: Feedback): boolean {
  // Blanks count as typed here, although isComplete refuses a subject of blanks alone.
  return [feedbackSubject, feedbackDescription, contactNumber].some(Boolean);
}

export function isComplete(feedback: Feedback): boolean {
  const { feedbackSubject, feedbackDescription, contactNumber } = feedback;
  // Number turns both '' and '000' into 0, so either lacks a number, while '0123' gives 123 and
  // passes.
  const lacksNumber = wantsCall(feedback) && Number(contactNumber) === 0;
  return !isBlank(feedbackSubject) && !isBlank(feedbackDescription) && !lacksNumber;
}

/** The translation key of why a file can't be attached. */
export function fileProblem(
  file: Pick<File, 'name' | 'size'>,
  allowedFileTypes: readonly string[] = [],
): string | undefined {
  // Without a list of types each file is refused, whatever its size.
  if (!allowedFileTypes.includes(extensionOf(file.name))) return 'ERROR_MESSAGES.FILE_FORMAT';
  return file.size > AppConstants.maxFileUploadSize ? 'ERROR_MESSAGES.FILE_UPLOADSIZE' : undefined;
}
