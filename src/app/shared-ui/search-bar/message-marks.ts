import { alertCircle, arrowDownCircle } from 'ionicons/icons';
import { AppConstants, MessagePriority } from '../../core/constants/app-constants';

/** Drawings of the icons that `getPriority` names and the icon set lacks. */
export const priorityIcons = { 'alert-fill': alertCircle, 'arrowdown-fill': arrowDownCircle };

/** Icon and colour of a level where messages are filtered by it and in chat rooms. */
export function getPriority(priority: number | null | undefined): string {
  switch (priority) {
    case MessagePriority.HIGH:
      return 'alert-fill danger';
    case MessagePriority.NORMAL:
      return 'chatbox-outline';
    case MessagePriority.LOW:
      return 'arrowdown-fill primary';
    default:
      return 'alert-fill bg-default';
  }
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
