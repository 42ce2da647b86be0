/*
 * Pins down which area replyArea() picks, and above all which condition wins when several hold at
 * once.
 */
import { ReplyArea, ReplyAreaState, replyArea } from './reply-area';

/**
 * Leads to 'composer' by itself, so each row below names just the fields that depart from it.
 */
const ordinary: ReplyAreaState = {
  isArchived: false,
  isBroadcast: false,
  isGeneralMessageOrGroup: true,
  memberCount: 2,
  isEnabledDoNotReplySection: false,
  isShowDoubleVerification: false,
  isChatHasClose: false,
  isVirtualPatient: false,
  canReplyForMaskedMessage: false,
};

// A closed chat is decided before the members are counted, so one member with isChatHasClose gives
// 'closed', and a virtual patient turns that into 'alone' even with two members. doNotReply
// likewise goes before urgency.
it.each<[Partial<ReplyAreaState>, ReplyArea]>([
  [{}, 'composer'],
  [{ isBroadcast: true, memberCount: 0 }, 'broadcast'],
  [{ isArchived: true, memberCount: 1 }, 'archived'],
  [{ memberCount: 0 }, 'nothing'],
  [{ memberCount: 1 }, 'alone'],
  [{ memberCount: 1, isChatHasClose: true, isEnabledDoNotReplySection: true }, 'closed'],
  [{ memberCount: 1, isChatHasClose: true, isVirtualPatient: true }, 'alone'],
  [{ memberCount: 2, isChatHasClose: true }, 'closed'],
  [{ memberCount: 2, isChatHasClose: true, isVirtualPatient: true }, 'alone'],
  [{ isShowDoubleVerification: true }, 'urgency'],
  [{ isShowDoubleVerification: true, isEnabledDoNotReplySection: true }, 'doNotReply'],
  [{ isGeneralMessageOrGroup: false, canReplyForMaskedMessage: true }, 'maskedReply'],
])('shows for %j: %s', (state, expected) => {
  expect(replyArea({ ...ordinary, ...state })).toBe(expected);
});
