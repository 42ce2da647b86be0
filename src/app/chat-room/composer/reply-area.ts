/** What decides whether somebody can write in a room. */
export interface ReplyAreaState {
  isBroadcast: boolean;
  isGeneralMessageOrGroup: boolean;
  /** The active members, oneself included; 0 until they are known. */
  memberCount: number;
  isEnabledDoNotReplySection: boolean;
  isShowDoubleVerification: boolean;
  isChatHasClose: boolean;
  isVirtualPatient: boolean;
  canReplyForMaskedMessage: boolean;
}

export type ReplyArea =
  'broadcast' | 'closed' | 'doNotReply' | 'urgency' | 'maskedReply' | 'composer' | 'nothing';

/** What stands below the messages of a room that is not archived. */
export function replyArea(state: ReplyAreaState): ReplyArea {
  if (state.isBroadcast) return 'broadcast';
  if (state.memberCount <= 1) {
    return state.isChatHasClose && !state.isVirtualPatient ? 'closed' : 'nothing';
  }
  if (state.isGeneralMessageOrGroup) {
    if (state.isEnabledDoNotReplySection) return 'doNotReply';
    if (state.isShowDoubleVerification) return 'urgency';
  }
  return state.canReplyForMaskedMessage ? 'maskedReply' : 'composer';
}
