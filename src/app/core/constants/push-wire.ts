/** Names of the notification protocol that stand in no other table. */
export const PushWire = {
  /** Socket event. */
  sendEmailNotification: 'sendEmailNotification',
} as const;
