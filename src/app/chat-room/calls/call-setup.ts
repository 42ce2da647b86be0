import { Service, inject } from '@angular/core';
import { PlatformInfo } from '../../core/device/platform-info';
import { VideoCallPermissionService } from '../../core/device/video-call-permission-service';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import type {
  ConnectRequest,
  RoomCallArea,
  VideoRoomRecord,
} from '../../core/video/room-call-area';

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
  private readonly failure = inject(Failures);
  private readonly graphql = inject(PeopleGraphqlService);
  private readonly overlay = inject(BusyOverlay);
  private readonly permissions = inject(VideoCallPermissionService);
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);

  /** Rejects when a step fails of which the user has not been told. */
  async connectVideo(area: RoomCallArea, call: RoomCall): Promise<void> {
    const session = this.shared.endedSessions;
    if (!(await this.mayUseDevices())) return;

    const room = call.running ?? (await this.createRoom(area, call.roomId));
    const userData = this.shared.userData();
    if (!room || !userData || session !== this.shared.endedSessions) return;

    const { roomId, running, ...request } = call;
    const sendLink = () => this.sendUrlToAppLessVideo({ ...room, chatroomId: roomId });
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
    roomId: number,
  ): Promise<VideoRoomRecord | undefined> {
    const room = await this.overlay.during(area.videoRoomCreate(roomId)).catch(() => undefined);
    if (room?.roomKey && room.roomName) return room as VideoRoomRecord;
    this.common.showMessage('MESSAGES.VIDEO_CREATION_FAILED');
    return undefined;
  }

  /** Has the server send the other party a link into the call. */
  private async sendUrlToAppLessVideo(room: VideoRoomRecord & { chatroomId: number }) {
    const answer = await this.overlay.during(
      this.failure.answerOf(this.graphql.sendAppLessVideoData(room)),
    );
    return answer !== undefined;
  }
}
