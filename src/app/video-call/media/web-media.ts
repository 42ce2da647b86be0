/*
 * Runs a call through the video service's script. After open() has recorded the call, prepare()
 * builds a connector inside the rendered overlay, connect() enters the room with it and close()
 * takes it down. The connector and the running call are the shared state, and connect() does
 * nothing while there is no connector. The script answers through callbacks that may come after a
 * hang-up, so the handlers for joining, leaving, success and failure first check that the call is
 * still there.
 */
import { DOCUMENT, Service, inject } from '@angular/core';
import { ReplaySubject, firstValueFrom, timeout } from 'rxjs';
import { AppIdentity } from '../../core/config/app-identity';
import { VideoConstants } from '../../core/constants/video-constants';
import type { CallDevice } from '../../core/device/video-plugin';
import { VideoSdk } from '../../core/device/video-sdk';
import type {
  DeviceListener,
  VideoConnector,
  VideoParticipant,
} from '../../core/device/video-sdk-types';
import { escapeHtml } from '../../core/helpers/escape-html';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import type { Call } from '../call/call';
import { CallActivities, type CallStep } from '../call/call-activities';
import { CallTones } from '../call/call-tones';
import type { CallMedia, MediaEvents } from './call-media';
import { answerToFailure } from './failure-reasons';
import { VideoTokens } from './video-tokens';

const overlayTimeoutMs = 30_000;
/** Word of a hang-up takes another way than the pictures, and may come after their end. */
const leaveDelayMs = 2000;

const nothing = () => undefined;
/** The script picks and draws the devices by itself, but wants a listener for each kind. */
const deaf: DeviceListener = {
  onAdded: nothing,
  onRemoved: nothing,
  onSelected: nothing,
  onStateUpdated: nothing,
};

/** Calls in browsers and on Android: the video service's script draws into the overlay. */
@Service()
export class WebMedia implements CallMedia {
  private readonly activities = inject(CallActivities);
  private readonly common = inject(CommonService);
  private readonly document = inject(DOCUMENT);
  private readonly sdk = inject(VideoSdk);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly tokens = inject(VideoTokens);
  private readonly tones = inject(CallTones);

  maxMembers: number = VideoConstants.maxParticipants;
  hasMadeConnector = false;
  /** The overlay is loaded lazily, and a guest's call can be quicker. */
  readonly overlayRendered = new ReplaySubject<void>(1);

  /** It serves one call. */
  private vidyoConnector?: VideoConnector;
  /**
   * Undefined between calls, by which joined() and left() know that there is nothing to update.
   */
  private running?: { call: Call; events: MediaEvents; allMembers: VideoParticipant[] };

  load(): void {
    // The call itself asks once more, and tells of the failure.
    this.sdk.load().catch(() => undefined);
  }

  async prepare(call: Call): Promise<boolean> {
    // Loading the script, waiting for the overlay and making the connector share one catch, so
    // that a failure in any of them is logged and becomes false instead of a rejection.
    try {
      const client = await this.sdk.createClient();
      // The subject replays, so an overlay that has already reported lets this pass at once.
      // Otherwise the wait ends with an error after 30 seconds.
      await firstValueFrom(this.overlayRendered.pipe(timeout(overlayTimeoutMs)));
      const connector = await client.CreateVidyoConnector({
        viewId: 'video-render',
        viewStyle: VideoConstants.viewStyleDefault,
        remoteParticipants: this.maxMembers,
        logFileFilter: VideoConstants.logFileFilter,
        logFileName: '',
        userData: 0,
        constraints: { disableGoogleAnalytics: true },
      });
      return this.takeUp(call, connector);
    } catch (error) {
      this.activities.track('communicationError', undefined, { error: String(error) });
      return false;
    }
  }

  open(call: Call, events: MediaEvents): void {
    this.running = { call, events, allMembers: [] };
    this.shared.videoCall.set(true);
  }

  connect(call: Call): void {
    // Kept in a local so that the callbacks below stay with this connector, even when the field
    // has been cleared or holds the next call's.
    const connector = this.vidyoConnector;
    const { host, roomKey, roomPin, userData, users } = call.request;
    this.maxMembers = users.length;
    connector?.ConnectToRoomAsGuest({
      host,
      token: this.tokens.current(),
      displayName: userData.displayName,
      roomKey,
      roomPin,
      onSuccess: () => this.connected(call, connector),
      onFailure: (reason) => void this.showVideoError(call, reason),
      onDisconnected: () => this.disconnected(call, connector),
    });
  }

  setPrivacy(device: CallDevice, privacy: boolean): void {
    if (device === 'camera') this.vidyoConnector?.SetCameraPrivacy({ privacy });
    else this.vidyoConnector?.SetMicrophonePrivacy({ privacy });
  }

  cycleCamera(): void {
    this.vidyoConnector?.CycleCamera();
  }

  close(call: Call): void {
    const { vidyoConnector: connector, running } = this;
    // Cleared before the teardown, so that a callback set off by it finds no running call, and a
    // second close() finds no connector to release again.
    this.vidyoConnector = this.running = undefined;
    this.shared.videoCall.set(false);
    if (!connector) return;
    // Only tiles that are still in the page are hidden: for a participant with id 7 that is the
    // element whose id is rendererViewId followed by 7.
    const tiles = (running?.allMembers ?? [])
      .map(({ id }) => VideoConstants.rendererViewId + id)
      .filter((viewId) => this.document.getElementById(viewId));
    [...tiles, VideoConstants.fullScreenViewId].forEach((viewId) => connector.HideView({ viewId }));
    // Read before Disconnect(), because disconnected() changes the phase and also releases the
    // connector. Read afterwards, it could lead to a second release.
    const isConnected = call.phase() === 'connected';
    connector.Disconnect();
    // Only a connected call reports its end.
    if (!isConnected) release(connector);
  }

  private takeUp(call: Call, connector: VideoConnector): boolean {
    // The user has hung up while the script loaded.
    if (call.hasEnded) {
      // close() has already run and could not see this connector, so it must be released here.
      release(connector);
      return false;
    }
    // From here on the buttons and close() can reach the connector.
    this.vidyoConnector = connector;
    this.hasMadeConnector = true;
    // With ?? a coordinate of 0 counts as known, so latitude 0 on the equator is kept and only a
    // missing value gets the default.
    connector.SetLocation({
      latitude: this.shared.vcLatitude() ?? VideoConstants.vcLat,
      longitude: this.shared.vcLongitude() ?? VideoConstants.vcLong,
    });
    this.registerListeners(connector);
    // The buttons are there before the connector.
    if (call.privacy.camera()) connector.SetCameraPrivacy({ privacy: true });
    if (call.privacy.microphone()) connector.SetMicrophonePrivacy({ privacy: true });
    this.activities.track('communicationCreated');
    return true;
  }

  private registerListeners(connector: VideoConnector): void {
    // Logs how a registration went and handles its rejection, so a listener that can't be
    // registered doesn't stop the call. The answer may come after close(), hence the optional room
    // id.
    const report = (registration: Promise<unknown>, done: CallStep, failed: CallStep) =>
      void registration.then(
        () => this.activities.track(done, this.running?.call.roomId),
        (cause: unknown) => {
          const data = { error: String(cause), reason: String(cause) };
          this.activities.track(failed, this.running?.call.roomId, data);
        },
      );
    connector.RegisterLocalCameraEventListener(deaf);
    connector.RegisterLocalMicrophoneEventListener(deaf);
    connector.RegisterLocalSpeakerEventListener(deaf);
    // The one registration with handlers that do something: they keep allMembers up to date.
    report(
      connector.RegisterParticipantEventListener({
        onJoined: (participant) => this.joined(participant),
        onLeft: (participant) => this.left(participant),
        onDynamicChanged: nothing,
        onLoudestChanged: nothing,
      }),
      'remoteMemberListner',
      'remoteMemberListnerFailed',
    );
    report(
      connector.RegisterRemoteCameraEventListener(deaf),
      'remoteCameraListner',
      'remoteCameraListnerFailed',
    );
    report(
      connector.RegisterRemoteMicrophoneEventListener(deaf),
      'remoteMicroPhoneListner',
      'remoteMicroPhoneFailed',
    );
  }

  private joined(participant: VideoParticipant): void {
    if (!this.running) return;
    const { call, allMembers } = this.running;
    allMembers.push(participant);
    // Somebody who hung up and came back no longer counts as a leaver, so a later loss of the
    // picture is announced again.
    call.leavers.delete(participant.name);
    call.isRinging = false;
    call.connectionMessage.set('');
    this.tones.stop('calling');
    this.activities.track('remoteMemberJoin', call.roomId, { participantName: participant.name });
  }

  private left({ id, name }: VideoParticipant): void {
    // The delayed check below must look at this call's members, even if another call is running by
    // then.
    const { running } = this;
    if (!running) return;
    const { call } = running;
    running.allMembers = running.allMembers.filter((one) => one.id !== id);
    call.after(leaveDelayMs, () => {
      // Silent for those who hung up, and for those who are back under a new id: when Ann leaves
      // as id 4 and returns as id 9 within the two seconds, her name is in the list again.
      if (call.leavers.has(name) || running.allMembers.some((one) => one.name === name)) return;
      const params = { name: escapeHtml(name) };
      const message = this.texts.translate('VIDEO_MESSAGES.PICTURE_LOST', params);
      this.common.showToast({ message, color: 'warning' });
    });
  }

  private connected(call: Call, connector: VideoConnector): void {
    // A hang-up during the attempt wins: the phase never becomes connected and no success is
    // logged.
    if (call.hasEnded) return connector.Disconnect();
    this.common.dismissPopover();
    // The smaller number wins: with a ceiling of 8, a call of 5 users is limited to 5 and one of
    // 12 to 8.
    const participantLimit = Math.min(this.maxMembers, VideoConstants.maxParticipants);
    connector.SetAdvancedConfiguration({ participantLimit });
    connector.SetAdvancedConfiguration({ enableCompositorFixedParticipants: true });
    call.phase.set('connected');
    // Members can be reported before this callback, and then the message that joined() has cleared
    // must stay empty.
    if (!this.running?.allMembers.length) call.connectionMessage.set('VIDEO_MESSAGES.WAITING');
    this.activities.track('videoConnectionSuccess', call.roomId);
  }

  private disconnected(call: Call, connector: VideoConnector): void {
    // After close() the field may already hold the next call's connector, which must stay. If it
    // is still this one, clearing it keeps close() from releasing it twice.
    if (this.vidyoConnector === connector) this.vidyoConnector = undefined;
    release(connector);
    call.phase.set('disconnected');
    call.connectionMessage.set('VIDEO_MESSAGES.DISCONNECTED');
    this.activities.track('videoChatEnd', call.roomId);
  }

  private async showVideoError(call: Call, reason: string): Promise<void> {
    if (call.hasEnded) return;
    this.activities.track('videoConnectionFail', call.roomId, { reason });
    const answer = answerToFailure(reason, call.vidyoCallRetryCount);
    if (answer === 'disconnect') {
      const { displayName, userId } = call.request.userData;
      const params = { displayName, userId, roomId: call.roomId };
      const message = this.texts.translate('CUSTOM_ERROR.MAX_RETRY', params);
      // The message goes to the activity log as the reason for hanging up.
      return this.running?.events.ended(message);
    }
    if (answer !== 'retry') return this.tellFailure(call, answer.toast);

    // Counted before the renewal, so a try that brings no token is used up too. The count lives on
    // the call, because a new failure comes back here through connect().
    call.vidyoCallRetryCount++;
    const hasToken = await this.tokens.renew(VideoConstants.topbar);
    // The user may have hung up while the token was fetched, and connecting now would take her
    // into a room she has left.
    if (call.hasEnded) return;
    if (hasToken) this.connect(call);
    else this.tellFailure(call, 'ERROR_MESSAGES.SOMETHING_WENT_WRONG');
  }

  private tellFailure(call: Call, text: string): void {
    const message = this.texts.translate(text, { appName: AppIdentity.name });
    // It says what to do, also once somebody has tapped the message away.
    call.connectionMessage.set(message);
    this.common.showMessage(message, { isFailure: true });
  }
}

/**
 * Listeners go first and Destruct() comes last, as the connector can't be used after it. Callers
 * make sure beforehand that the field no longer points to it.
 */
function release(connector: VideoConnector): void {
  connector.UnregisterLocalCameraEventListener();
  connector.UnregisterLocalMicrophoneEventListener();
  connector.UnregisterLocalSpeakerEventListener();
  connector.Disable();
  connector.Destruct();
}
