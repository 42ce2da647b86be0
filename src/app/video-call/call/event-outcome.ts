/*
 * Decides what a call event means for this device, without carrying anything out. `outcomeOf`
 * first works out whether the event concerns the room of the call or of the ring, then picks the
 * effects by the event's name, leaving rejects to `outcomeOfReject`. An empty outcome means that
 * the event is to be ignored. The caller applies the effects, so the rules can be tested with
 * plain objects.
 */
import { SocketEvents } from '../../core/constants/socket-events';
import { VideoConstants } from '../../core/constants/video-constants';
import { isBlank } from '../../core/helpers/blank';
import type { CallEventPayloads, VideoRejectEvent } from '../video-call.events';

/**
 * A union with one member per event, so checking `name` also narrows `data`. The payload is
 * partial because fields may be absent.
 */
export type CallEvent = {
  [Name in keyof CallEventPayloads]: { name: Name; data: Partial<CallEventPayloads[Name]> };
}[keyof CallEventPayloads];

/** Where this device stands when an event arrives. */
export interface Situation {
  ownId?: number | string;
  callRoomId?: string;
  ringRoomId?: string;
}

export interface Outcome {
  toast?: { text: string; names: Record<string, string | null | undefined>; warns?: true };
  /** Somebody comes or has come: no more calling tone, no more question whether to wait. */
  hasCompany?: true;
  /** The user is alone, and is asked under this title whether to wait. */
  alone?: { title: string; tone?: 'noAnswer' | 'nobodyOnline' };
  /**
   * These words are also the names of the methods that the listener calls on the ring.
   */
  ring?: 'silence' | 'end';
  hangUp?: 'endedByInitiator' | 'closed';
  /** The chat room that has no call to join any more. */
  endedRoomId?: string;
}

/** What an event means for this device. One that names a room acts only on that room. */
export function outcomeOf(event: CallEvent, situation: Situation): Outcome {
  const { roomId } = event.data as { roomId?: unknown };
  // An event without a room concerns whatever call or ring there is; without one of its own the
  // device is never concerned. With own room '7', the room 7 matches and '8' doesn't.
  const concerns = (own?: string) => own !== undefined && (isBlank(roomId) || same(roomId, own));
  const isInCall = concerns(situation.callRoomId);
  const isRung = concerns(situation.ringRoomId);
  const isOwn = (id: unknown) => same(id, situation.ownId);

  // This event and the reject are handled before the check for a call, since both also matter to a
  // device that is only being rung.
  if (event.name === SocketEvents.userJoinedToVideoChat) {
    return isRung && isOwn(event.data.joineeId) ? { ring: 'silence' } : {};
  }
  if (event.name === SocketEvents.videoChatRejectFromUser) {
    return outcomeOfReject(event.data, { isInCall, isRung, isOwn: isOwn(event.data.rejectUser) });
  }
  if (!isInCall) return {};

  switch (event.name) {
    case SocketEvents.userBusy:
      return { toast: warning('VIDEO_MESSAGES.USER_BUSY', { userBusy: event.data.busyUserName }) };
    case SocketEvents.userAccpetYourCall:
      return { hasCompany: true };
    case SocketEvents.userJoinedToRoom: {
      const { joineeId, joineeName } = event.data;
      const toast = { text: 'VIDEO_MESSAGES.USER_JOIN', names: { joinUserName: joineeName } };
      return isOwn(joineeId) ? {} : { toast, hasCompany: true };
    }
    case SocketEvents.allUsersNotAccept:
      // Any status that isn't blank counts as nobody being online, whatever it says.
      return isBlank(event.data.callStatus)
        ? { alone: { title: 'VIDEO_MESSAGES.NO_ANSWER', tone: 'noAnswer' } }
        : { alone: { title: 'VIDEO_MESSAGES.NO_USER_ONLINE', tone: 'nobodyOnline' } };
    case SocketEvents.userLeftRoom: {
      const { userId, userName, participents } = event.data;
      if (isOwn(userId)) return {};
      // The question whether to wait is added only when nobody is left: 0 and '0' count, a missing
      // number doesn't.
      return {
        toast: warning('VIDEO_MESSAGES.USER_LEFT_CALL', { userLeftCall: userName }),
        ...(same(participents, 0) && { alone: { title: 'VIDEO_MESSAGES.ALL_USER_LEFT' } }),
      };
    }
    case SocketEvents.exitVideoChat:
      return { hangUp: 'closed' };
  }
}

function outcomeOfReject(
  { action, roomId, initiatorName, RejectUserName }: Partial<VideoRejectEvent>,
  { isInCall, isRung, isOwn }: Record<'isInCall' | 'isRung' | 'isOwn', boolean>,
): Outcome {
  // The ended room is reported even if it isn't this device's own. An end in room 8 during a call
  // in room 7 gives just `endedRoomId` '8' and no hang-up.
  const end: Outcome = { endedRoomId: roomId, ...(isRung && { ring: 'end' }) };
  switch (action) {
    case VideoConstants.endCall: {
      const toast = { text: 'VIDEO_MESSAGES.USER_END_CALL', names: { userEndCall: initiatorName } };
      return isInCall ? { ...end, toast, hangUp: 'endedByInitiator' } : end;
    }
    case VideoConstants.initiator:
      return isInCall ? { ...end, hangUp: 'closed' } : end;
    case VideoConstants.notAccept:
      // The user's own missed ring comes back as an event too, and needs no toast.
      return isInCall && !isOwn
        ? { toast: warning('VIDEO_MESSAGES.NOT_ATTEND', { userNotAttend: RejectUserName }) }
        : {};
    case VideoConstants.user:
      return isInCall
        ? { toast: warning('VIDEO_MESSAGES.REJECT_CALL', { rejectUserName: RejectUserName }) }
        : {};
    default:
      return {};
  }
}

function warning(text: string, names: NonNullable<Outcome['toast']>['names']): Outcome['toast'] {
  return { text, names, warns: true };
}

/** Ids come as numbers and as text. */
function same(one: unknown, other: unknown): boolean {
  // So 7 equals '7'. Undefined becomes NaN, which equals nothing, so two missing ids don't match;
  // null and an empty string count as 0.
  return Number(one) === Number(other);
}
