/** Names of the notification protocol that stand in no other table. */
export const PushWire = {
  /** Path on the push server. */
  registerDevice: 'createAWSPlatformUserEndpoint',
  /** Socket event. */
  sendEmailNotification: 'sendEmailNotification',
} as const;
