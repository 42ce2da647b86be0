import { MessagePriority } from '../constants/app-constants';

/** A new list each time: pages mark in theirs what is chosen. */
export function getPriorities() {
  return [
    { key: MessagePriority.HIGH, value: 'HIGH', text: 'PRIORITIES.HIGH' },
    { key: MessagePriority.NORMAL, value: 'NORMAL', text: 'PRIORITIES.NORMAL' },
    { key: MessagePriority.LOW, value: 'LOW', text: 'PRIORITIES.LOW' },
  ];
}

/**
 * Icon and colour of a level where a new message gets one. The search bar and the chat room show the
 * normal level with another icon, by a function of the same name.
 */
export function getPriority(priority: number | null | undefined): string {
  switch (priority) {
    case MessagePriority.HIGH:
      return 'alert-fill danger';
    case MessagePriority.NORMAL:
      return 'chat-outline primary';
    case MessagePriority.LOW:
      return 'arrowdown-fill primary';
    default:
      return 'alert-fill bg-default';
  }
}
