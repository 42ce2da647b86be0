import { Service, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, timer } from 'rxjs';
import { storageKeys } from '../../core/constants/storage-keys';
import { PlatformInfo } from '../../core/device/platform-info';
import { VideoCallPermissionService } from '../../core/device/video-call-permission-service';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SharedService } from '../../core/state/shared-service';
import { getStorageItem } from '../../core/storage/web-storage';
import { CommonService } from '../../core/ui/common-service';
import { FailureToast } from '../../core/ui/failure-toast';
import type {
  ConnectRequest,
  RoomCallArea,
  VideoRoomRecord,
} from '../../core/video/room-call-area';

/** The call screen needs this long to be there for the connection. */
const connectDelayMs = 1500;

/** A call as the room knows it at the tap. Leaving the room afterwards does nothing to it. */
export interface RoomCall extends Pick<ConnectRequest, 'activeMessage' | 'users' | 'applessVideo'> {
  roomId: number;
  /** The call to join; without it a new one is started. */
  running?: VideoRoomRecord;
}

/** The steps between the tap on a room's video button and the video area's connection. */
@Service()
export class CallSetup {
  private readonly common = inject(CommonService);
  private readonly failure = inject(FailureToast);
  private readonly graphql = inject(PeopleGraphqlService);
  private readonly navCtrl = inject(NavController);
  private readonly permissions = inject(VideoCallPermissionService);
  private readonly platform = inject(PlatformInfo);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly shared = inject(SharedService);

  /** There a plugin shows the call on a page of its own. */
  private readonly isIosApp = this.platform.platformValue === 'ios';

  /** Rejects when a step fails of which the user has not been told. */
  async connectVideo(area: RoomCallArea, call: RoomCall): Promise<void> {
    const session = this.shared.endedSessions;
    if (!(await this.mayUseDevices())) return;
    if (!this.isIosApp && !(await area.createVcConnector())) return this.failure.show();

    area.onGoingChatroom = String(call.roomId);
    area.isAppLessWorkFlow = call.applessVideo;
    const room = call.running ?? (await this.createRoom(area, call.roomId));
    if (!room) return;
    area.participant = area.joinChat = call.running !== undefined;
    if (call.running && !this.isIosApp) this.shared.videoCall.set(true);

    let request = this.setVideoConnectData(area, call, room);
    await firstValueFrom(timer(connectDelayMs));
    if (session !== this.shared.endedSessions) return;
    if (call.applessVideo) {
      request = { ...request, chatroomId: call.roomId };
      if (!(await this.sendUrlToAppLessVideo({ ...room, chatroomId: call.roomId }))) return;
    }
    area.videoConnect.next(request);
    if (!call.running) return;
    area.joinVideoCall(false, false);
    area.joinVideoCall(false, true);
  }

  private async mayUseDevices(): Promise<boolean> {
    return (
      !this.platform.isNative ||
      ((await this.permissions.checkMicroPhoneAuthorizationStatus()) &&
        this.permissions.checkCameraPermission())
    );
  }

  private async createRoom(
    area: RoomCallArea,
    roomId: number,
  ): Promise<VideoRoomRecord | undefined> {
    const room = await this.whileBusy(area.videoRoomCreate(roomId)).catch(() => undefined);
    if (room?.roomKey && room.roomName) return room as VideoRoomRecord;
    this.common.showMessage(this.common.getTranslateData('MESSAGES.VIDEO_CREATION_FAILED'));
    return undefined;
  }

  private setVideoConnectData(area: RoomCallArea, call: RoomCall, room: VideoRoomRecord) {
    const userData = this.shared.userData()!;
    const { host, roomEntity, roomKey, roomName, roomPin } = room;
    const request: ConnectRequest = {
      ...{ host, roomEntity, roomKey, roomName, roomPin },
      activeMessage: call.activeMessage,
      token: getStorageItem(storageKeys.vidyoToken),
      displayName: userData.displayName,
      resourceId: String(call.roomId),
      sendEvent: true,
      users: call.users,
      avatarBasePath: userData.avatar,
      userData,
      joinChat: call.running !== undefined,
      applessVideo: call.applessVideo,
    };
    area.videoConnectOption = request;
    area.connectOptions = { name: userData.displayName, portal: host, roomKey, pin: roomPin };
    if (this.isIosApp) void this.navCtrl.navigateForward('video-call');
    else this.sessionTimeout.resetSessionTimeout(false);
    return request;
  }

  /** Has the server send the other party a link into the call. */
  private async sendUrlToAppLessVideo(room: VideoRoomRecord & { chatroomId: number }) {
    const answer = await this.whileBusy(
      this.failure.answerOf(this.graphql.sendAppLessVideoData(room)),
    );
    // No call follows that would start the idle watch again at its end.
    if (!answer) this.sessionTimeout.resetSessionTimeout();
    return answer !== undefined;
  }

  private whileBusy<T>(work: Promise<T>): Promise<T> {
    this.shared.isLoading.set(true);
    return work.finally(() => this.shared.isLoading.set(false));
  }
}
