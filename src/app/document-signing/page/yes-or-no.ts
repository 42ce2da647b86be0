import type { Choice } from '../../core/ui/questions';

/** For a question whose no changes something, too. Closed by a sign-out it is neither. */
export const yesOrNo: readonly Choice<boolean>[] = [
  { text: 'BUTTONS.NO', answer: false, cssClass: 'alert-cancel' },
  { text: 'BUTTONS.YES', answer: true },
];
