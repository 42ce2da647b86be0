import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { PlatformInfo } from '../../core/device/platform-info';
import { VideoCallPermissionService } from '../../core/device/video-call-permission-service';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { unseen } from '../../core/interceptors/overlay-interceptor';
import { SharedService } from '../../core/state/shared-service';
import { type Attempt, Attempts } from '../../core/ui/attempts';
import { CommonService } from '../../core/ui/common-service';
import type {
  BeforeConnect,
  ConnectRequest,
  RoomCallArea,
  VideoRoomRecord,
} from '../../core/video/room-call-area';

const notStarted = 'MESSAGES.VIDEO_CREATION_FAILED';

/** A call as the room knows it at the tap. Once it has begun, leaving the room does nothing to it. */
export interface RoomCall extends Pick<ConnectRequest, 'activeMessage' | 'users' | 'applessVideo'> {
  attempt: Attempt;
  roomId: number;
  /** The call to join; without it a new one is started. */
  running?: VideoRoomRecord;
}

/** The steps between the tap on a room's video button and the video area's connection. */
@Service()
export class CallSetup {
  private readonly attempts = inject(Attempts);
  private readonly common = inject(CommonService);
  private readonly graphql = inject(PeopleGraphqlService);
  private readonly permissions = inject(VideoCallPermissionService);
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);

  /** Rejects when a step fails of which the user has not been told. */
  async connectVideo(area: RoomCallArea, call: RoomCall): Promise<void> {
    const { attempt, roomId, running, ...request } = call;
    if (!(await this.mayUseDevices()) || attempt.page.isLeft()) return;

    const room = running ?? (await this.createRoom(area, call));
    const userData = this.shared.userData();
    if (!room || !userData || this.attempts.isOver(attempt)) return;
    if (attempt.page.isLeft()) {
      if (!running) area.videoRoomDelete(room);
      return;
    }
    const sendLink: BeforeConnect = async (begun) => {
      const isSent = await this.sendUrlToAppLessVideo({ ...room, chatroomId: roomId });
      // Whoever has hung up meanwhile waits for no link, and may be in the next call.
      if (!isSent && !begun.hasEnded) this.common.showMessage(notStarted, { attempt });
      return isSent;
    };
    area.videoConnect(
      {
        ...room,
        ...request,
        resourceId: String(roomId),
        userData,
        joinChat: running !== undefined,
      },
      call.applessVideo ? sendLink : undefined,
    );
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
    { attempt, roomId }: RoomCall,
  ): Promise<VideoRoomRecord | undefined> {
    const room = await area.videoRoomCreate(roomId).catch(() => undefined);
    if (room?.roomKey && room.roomName) return room as VideoRoomRecord;
    this.common.showMessage(notStarted, { attempt });
    return undefined;
  }

  /** Has the server send the other party a link into the call. */
  private sendUrlToAppLessVideo(room: VideoRoomRecord & { chatroomId: number }): Promise<boolean> {
    return firstValueFrom(this.graphql.sendAppLessVideoData(room, unseen)).then(
      () => true,
      () => false,
    );
  }
}
