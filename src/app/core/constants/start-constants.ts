import { dateConstants } from './date-constants';
import { fileConstants } from './file-constants';
import { userConstants } from './user-constants';
import { wireConstants } from './wire-constants';

/** A clinic that serves the web app under a host name of its own. */
export interface BrandedApp {
  tenantId: number;
  title: string;
  alias: string;
  theme?: string;
  appName: string;
  serverUrlCustom?: string;
  /** A forms server of its own, with a closing "/". */
  machFormUrl?: string;
  /** On phones, forms get no strip under their header. */
  hidesFormHeaderImage?: boolean;
}

/**
 * The part of `AppConstants` that the first load needs. Start-up code imports this one, so that the
 * areas' tables load with the areas.
 */
export const StartConstants = {
  ...dateConstants,
  ...userConstants,
  ...fileConstants,
  ...wireConstants,
  brandedApps: {} as Readonly<Record<string, BrandedApp>>,
  loginSuccessSocket: 'loginSuccess',
  appUsageEvent: {
    appId: 'tallowin',
    eventName: 'first-login',
    eventDescription: 'user first login',
    eventDateTime: '',
  },
  inAppAddOnFromPath: {
    session: 'session',
    message: 'message',
    draft: 'draft',
    toast: 'toast',
    videoCall: 'videoCall',
  },
  clientConnected: 'GENERAL.CONNECTED_FROM',
  online: 'online',
  offline: 'offline',
  notLoaded: 'not-loaded',
  /** The id token in the address that a sign-in provider returns to. */
  checkToken: /[?&#]id_token=([^&#]+)/,
  /** The authorization code in such an address. */
  checkCode: /[?&#]code=([^&#]+)/,
  forms: 'forms',
  saveAsDraftMaxRetry: 3,
  countTypes: { all: 'messages,forms', messages: 'messages', forms: 'forms' },
  deepLinkingStates: {
    groupChat: 'group-chat',
    formsCenter: 'forms-center',
    scheduleCenter: 'schedule-center',
    documentCenter: 'document-center',
    deliveryCenter: 'delivery-center',
  },
  /** The lower-case name is what the server stores and the phone's channel id. */
  notificationSoundList: [
    { name: 'Aurora', url: 'aurora.mp3', status: true },
    { name: 'Bell', url: 'bell.mp3', status: true },
    { name: 'Chime', url: 'chime.mp3', status: true },
    { name: 'Glass', url: 'glass.mp3', status: true },
    { name: 'Tritone', url: 'tritone.mp3', status: true },
  ],

  /** Element id of the alert that asks whether to accept a video call. */
  ringAlertId: 'confrom-notify',
} as const;
