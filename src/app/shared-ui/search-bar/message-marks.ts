import { alertCircle, arrowDownCircle } from 'ionicons/icons';
import { AppConstants, MessagePriority } from '../../core/constants/app-constants';
import { getPriority as composerPriority } from '../../core/inbox/message-priority';

/** Drawings of the icons that `getPriority` names and the icon set lacks. */
export const priorityIcons = { 'alert-fill': alertCircle, 'arrowdown-fill': arrowDownCircle };

/** Icon and colour of a level where messages are filtered by it and in chat rooms. */
export function getPriority(priority: number | null | undefined): string {
  return priority === MessagePriority.NORMAL ? 'chatbox-outline' : composerPriority(priority);
}

export function getIonFlagClass(flag: number | null | undefined): string {
  const { flagColor, flagTypes } = AppConstants;
  switch (flag) {
    case flagTypes.low:
      return flagColor.blue;
    case flagTypes.medium:
      return flagColor.orange;
    case flagTypes.high:
      return flagColor.red;
    default:
      return flagColor.green;
  }
}
