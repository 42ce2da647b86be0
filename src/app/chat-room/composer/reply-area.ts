/** What decides whether somebody can write in a room. */
export interface ReplyAreaState {
  isArchived: boolean;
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
  | 'archived'
  | 'broadcast'
  | 'closed'
  | 'alone'
  | 'doNotReply'
  | 'urgency'
  | 'maskedReply'
  | 'composer'
  | 'nothing';

/** What stands below the messages: whoever can't write there is told why. */
export function replyArea(state: ReplyAreaState): ReplyArea {
  if (state.isArchived) return 'archived';
  if (state.isBroadcast) return 'broadcast';
  if (state.isChatHasClose) return state.isVirtualPatient ? 'alone' : 'closed';
  if (state.memberCount <= 1) return state.memberCount === 1 ? 'alone' : 'nothing';
  if (state.isGeneralMessageOrGroup) {
    if (state.isEnabledDoNotReplySection) return 'doNotReply';
    if (state.isShowDoubleVerification) return 'urgency';
  }
  return state.canReplyForMaskedMessage ? 'maskedReply' : 'composer';
}
