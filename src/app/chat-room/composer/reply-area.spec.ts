import { ReplyArea, ReplyAreaState, replyArea } from './reply-area';

const ordinary: ReplyAreaState = {
  isBroadcast: false,
  isGeneralMessageOrGroup: true,
  memberCount: 2,
  isEnabledDoNotReplySection: false,
  isShowDoubleVerification: false,
  isChatHasClose: false,
  isVirtualPatient: false,
  canReplyForMaskedMessage: false,
};

it.each<[Partial<ReplyAreaState>, ReplyArea]>([
  [{}, 'composer'],
  [{ isBroadcast: true, memberCount: 0 }, 'broadcast'],
  [{ memberCount: 1 }, 'nothing'],
  [{ memberCount: 1, isChatHasClose: true, isEnabledDoNotReplySection: true }, 'closed'],
  [{ memberCount: 1, isChatHasClose: true, isVirtualPatient: true }, 'nothing'],
  [{ isShowDoubleVerification: true }, 'urgency'],
  [{ isShowDoubleVerification: true, isEnabledDoNotReplySection: true }, 'doNotReply'],
  [{ isGeneralMessageOrGroup: false, canReplyForMaskedMessage: true }, 'maskedReply'],
])('shows for %j: %s', (state, expected) => {
  expect(replyArea({ ...ordinary, ...state })).toBe(expected);
});
