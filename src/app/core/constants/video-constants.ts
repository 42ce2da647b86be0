import { StartConstants } from './start-constants';

/** The words of video calls. Odd spellings are those of the servers and the video service. */
export const VideoConstants = {
  ringWaitTime: 60_000,
  maxParticipants: 5,
  maxRetryCount: 5,
  videoRetryCount: 0,

  // Actions of notices.
  notAccept: 'notAccept',
  user: 'user',
  initiator: 'initiator',
  participant: 'participant',
  endCall: 'endcall',
  onOnlineUsers: 'onOnlineUsers',

  // For the activity log.
  initiated: 'initiated',
  joinViaNotification: 'has joined via notification',
  muted: 'Muted',
  unMuted: 'Unmuted',

  // Who asks for a video token.
  generateVidyoSource: 'login',
  topbar: 'topbar',

  vidyo: 'vidyo',
  /** Where a device is said to be while its position is unknown. */
  vcLat: 36.778259,
  vcLong: -119.417931,
  viewStyleDefault: 'VIDYO_CONNECTORVIEWSTYLE_Default',
  logFileFilter:
    'warning all@VidyoConnector info@VidyoClient debug@VidyoClient debug@VidyoSDP debug@VidyoResourceManager all@VidyoSignaling',
  logFileFilterIos: 'debug@VidyoClient debug@VidyoConnector info warning',
  rendererViewId: 'renderer',
  fullScreenViewId: 'fullscreen',

  sdkLoadConfirmed: {
    ready: 'READY',
    retrying: 'RETRYING',
    failed: 'FAILED',
    failedversion: 'FAILEDVERSION',
    notAvailable: 'NOTAVAILABLE',
  },
  vidyoClient: {
    ready: 'vidyoClient:ready',
    fail: 'vidyoClient:fail',
    error: 'vidyoClientError',
    vidyoEventCallback: 'VidyoEventCallback',
  },
  vidyoFailure: {
    invalidToken: 'VIDYO_CONNECTORFAILREASON_InvalidToken',
    miscLocalError: 'VIDYO_CONNECTORFAILREASON_MiscLocalError',
    miscRemoteError: 'VIDYO_CONNECTORFAILREASON_MiscRemoteError',
    miscError: 'VIDYO_CONNECTORFAILREASON_MiscError',
    miscErrorDisconnect: 'VIDYO_CONNECTORDISCONNECTREASON_MiscError',
    connectionLost: 'VIDYO_CONNECTORDISCONNECTREASON_ConnectionLost',
    connectionTimeout: 'VIDYO_CONNECTORDISCONNECTREASON_ConnectionTimeout',
    noResponse: 'VIDYO_CONNECTORDISCONNECTREASON_NoResponse',
    terminated: 'VIDYO_CONNECTORDISCONNECTREASON_Terminated',
    connectionFailed: 'VIDYO_CONNECTORFAILREASON_ConnectionFailed',
    invalidResourceId: 'VIDYO_CONNECTORFAILREASON_InvalidResourceId',
    disConnectReason4: 'VCConnectorDisconnectReason(rawValue: 4)',
    disConnectReason1: 'VCConnectorDisconnectReason(rawValue: 1)',
  },

  audios: {
    videoCall: 'videocall.mp3',
    noUser: 'nouser.mp3',
    busy: 'busy.mp3',
    callTone: 'calltone.mp3',
  },
  audioUniqueKey: {
    videoCall: 'videoCall',
    noUser: 'noUser',
    busyUser: 'busyUser',
    forCallPlay: 'forCallPlay',
  },

  videoClass: {
    success: 'vid-btn vid-btn-success',
    danger: 'vid-btn vid-btn-danger',
    conformCallNotify: 'common-video video_call_notify',
    commonSweetAlert: 'common-sweet sweet',
  },
  conformNotify: StartConstants.ringAlertId,
  alertMsgId: 'waiting-msg-alert',

  sendAppLessAction: { initiatorLeft: 'initiatorLeft', participantJoin: 'participantJoin' },
  leftStatus: '2',
} as const;
