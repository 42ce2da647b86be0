import { StartConstants } from '../constants/start-constants';
import { RoutePaths } from '../constants/route-paths';
import { isBlank } from '../helpers/blank';
import type { Id } from '../helpers/ids';
import { pathSegment } from '../helpers/path-segment';

/** What a notification or an opened address is about, as servers and other clients write it. */
export interface PushDeepLink {
  /** One of `deepLinkingStates`; empty for a notification that leads nowhere. */
  state: string;
  stateParams?: {
    /** The chat room or visit. */
    targetID?: Id;
    targetName?: string;
    /** The delivery. */
    Ticketnumber?: Id;
    uid?: Id;
    targetDetails?: object;
  } | null;
  /** The chat message. */
  activeMessage?: { chatroomid?: Id; [field: string]: unknown } | null;
  pushType?: string;
  priorityId?: number;
  /** The sender's organisation. */
  tenantId?: number;
  tenantName?: string;
  /** How a form was sent. */
  formSendMode?: string;
  applessMode?: string;
  sentId?: Id;
}

export interface DeepLinkTarget {
  path: string;
  /** What the page reads beside its address. */
  data?: { visitKey: Id; disableCalendarView: true };
}

const { deepLinkingStates } = StartConstants;

/** The page that a deep link leads to; without a usable id it is the list that holds the thing. */
export function deepLinkTarget(link: PushDeepLink, now: number): DeepLinkTarget | undefined {
  const { targetID, Ticketnumber, uid } = link.stateParams ?? {};
  const target = segmentOf(targetID);
  switch (link.state) {
    case deepLinkingStates.groupChat:
      return { path: target ? `${RoutePaths.chatRoom}/${target}` : RoutePaths.activeMessages };
    case deepLinkingStates.formsCenter:
      return { path: RoutePaths.pendingForms };
    case deepLinkingStates.documentCenter:
      return { path: RoutePaths.documentCenter };
    case deepLinkingStates.deliveryCenter: {
      const [ticket, id] = [segmentOf(Ticketnumber), segmentOf(uid)];
      const hasBoth = ticket && id;
      return {
        path: hasBoth ? `${RoutePaths.deliveryDetails}/${ticket}/${id}` : RoutePaths.deliveryCenter,
      };
    }
    case deepLinkingStates.scheduleCenter:
      if (!target || targetID === undefined) return { path: RoutePaths.scheduleCenterVisits };
      return {
        path: `${RoutePaths.scheduleCenterVisitsView}/${target}/${Math.floor(now / 1000)}`,
        data: { visitKey: targetID, disableCalendarView: true },
      };
    default:
      return undefined;
  }
}

/** Nothing for an id that is missing or that no address can hold. */
function segmentOf(id: Id | null | undefined): string | undefined {
  try {
    return isBlank(id) ? undefined : pathSegment(id);
  } catch {
    return undefined;
  }
}
