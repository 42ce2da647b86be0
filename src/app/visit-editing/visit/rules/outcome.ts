/** What a request was meant to do. Each action names its own, so nothing outlives a failure. */
export type Intent = keyof typeof outcomeTexts;

export const outcomeTexts = {
  delete: ['SUCCESS_MESSAGES.VISIT_DELETED_MESSAGE', 'ERROR_MESSAGES.VISIT_DELETION_FAILED'],
  draft: ['SUCCESS_MESSAGES.SAVE_AS_DRAFT_SUCCESS_MESSAGE', 'ERROR_MESSAGES.SAVE_AS_DRAFT_FAILED'],
  complete: ['SUCCESS_MESSAGES.VISIT_COMPLETED_MESSAGE', 'ERROR_MESSAGES.VISIT_COMPLETION_FAILED'],
  update: ['SUCCESS_MESSAGES.VISIT_UPDATED_SUCCESS', 'ERROR_MESSAGES.VISIT_SCHEDULE_UPDATE_FAILED'],
  create: [
    'SUCCESS_MESSAGES.VISIT_CREATED_SUCCESS',
    'ERROR_MESSAGES.VISIT_SCHEDULE_CREATION_FAILED',
  ],
  review: [
    'SUCCESS_MESSAGES.VISIT_REVIEW_COMPLETE_SUCCESS',
    'ERROR_MESSAGES.VISIT_REVIEW_COMPLETE_FAILED',
  ],
} as const;

export interface Outcome {
  readonly success: boolean;
  /** No answer has come: it may have worked. */
  readonly isUnknown?: boolean;
  /** Finished texts: a server's reason, or what a partial failure left behind. */
  readonly details?: readonly (string | undefined)[];
  /** None when no file was sent. */
  readonly upload?: 'sent' | 'failed';
}

/** The lines of the one message that tells of the save and of its upload. */
export function visitMessages(intent: Intent, outcome: Outcome) {
  const { success, isUnknown, details = [], upload } = outcome;
  const [succeeded, failed] = outcomeTexts[intent];
  const isSave = intent !== 'delete' && intent !== 'review';
  const unknown = isSave ? 'ERROR_MESSAGES.VISIT_MAY_BE_SAVED' : 'ERROR_MESSAGES.MAY_HAVE_WORKED';
  return [
    success ? succeeded : isUnknown ? unknown : failed,
    ...details,
    upload === 'failed' && 'ERROR_MESSAGES.FILE_ATTACHMENT_FAILED',
    upload === 'sent' && success && 'SUCCESS_MESSAGES.VISIT_FILE_ATTACHMENT_SUCCESS',
  ].filter((line): line is string => !!line);
}
