/*
 * Creates, gives back and expires the rooms that calls run in: the room itself through GraphQL,
 * the guest link to it through VideoCallLink. The two methods that take a whole Call look at its
 * role first and do nothing for anybody but the initiator. No state is kept here, as the user's
 * names are read from SharedService at each creation.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { VideoConstants } from '../../core/constants/video-constants';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { unseen } from '../../core/interceptors/overlay-interceptor';
import { SharedService } from '../../core/state/shared-service';
import type { VideoRoomRecord } from '../../core/video/room-call-area';
import { VideoCallLink } from '../../core/video/video-call-link';
import type { Call } from './call';

/** The rooms of the video service in which calls take place. */
@Service()
export class VideoRooms {
  private readonly graphql = inject(PeopleGraphqlService);
  private readonly link = inject(VideoCallLink);
  private readonly shared = inject(SharedService);

  /**
   * Rejects when the request fails, since nothing here catches it. A null answer is passed on as
   * it is.
   */
  async create(chatroomId: number): Promise<Partial<VideoRoomRecord> | null> {
    const { displayName = '', tenantName = '' } = this.shared.userData() ?? {};
    // All whitespace goes, inner spaces too: "Ann Lee" is sent as "AnnLee". Without user data both
    // names are sent empty.
    const [user, tenant] = [displayName, tenantName].map((name) => name.replace(/\s/g, ''));
    const { data } = await firstValueFrom(
      this.graphql.createVideoRoom<Partial<VideoRoomRecord> | null>(
        { chatroomId, user, tenant },
        untold,
      ),
    );
    return data.createVidyoRoom;
  }

  /** Only an initiator's leaving ends the room for all. */
  deleteRoom({ role, request }: Call): void {
    if (role === VideoConstants.initiator) this.giveBack(request);
  }

  giveBack({ roomEntity }: Pick<VideoRoomRecord, 'roomEntity'>): void {
    // A missing or non-numeric roomEntity is sent as 0. Nobody waits for the answer, and the empty
    // handler keeps a failure from surfacing as an unhandled error.
    this.graphql
      .deleteVideoData({ chatroomId: Number(roomEntity) || 0 }, unseen)
      .subscribe({ error: () => undefined });
  }

  expireLink({ role, request, roomId }: Call): void {
    // Only a call with applessVideo set has a link to expire.
    if (role !== VideoConstants.initiator || !request.applessVideo) return;
    this.link.updateToAppLessVideo({
      action: VideoConstants.sendAppLessAction.initiatorLeft,
      chatroom: roomId,
      status: VideoConstants.leftStatus,
    });
  }
}
