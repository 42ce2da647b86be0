/*
 * Makes the two requests of a guest's visit. The first checks the token of her link and brings her
 * user data and the room, and the second uses these to fetch the room's members. The order is
 * fixed, since the second needs ids that only the first answer holds.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { CoreActivities } from '../../core/constants/core-activities';
import { RoutePaths } from '../../core/constants/route-paths';
import { HttpService } from '../../core/http/http-service';
import type { UserData } from '../../core/state/user-data';
import { Failures } from '../../core/ui/failures';
import type { CallMember } from '../../core/video/room-call-area';

/**
 * Each part may be missing. GuestVisit offers a retry when there is no userData, and goes no
 * further when there is no usable room.
 */
export interface VerifiedVideoLink {
  userData?: UserData;
  data?: {
    status?: string | number;
    /**
     * Read with Number(), so "812" and 812 are the same room, while a missing value gives NaN and
     * no call is opened.
     */
    chat_room?: string | number;
    /** JSON text. */
    roomData?: string;
    activeMessage?: string;
  };
}

/** What a guest asks of the server. Each answers with nothing after a failure, of which she is told. */
@Service()
export class VideoLinkClient {
  private readonly activity = inject(ActivityService);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);

  verify(token: string): Promise<VerifiedVideoLink | undefined> {
    // Without the token: it opens a session.
    const des = RoutePaths.applessURLPathVideo;
    this.activity.trackActivity({ type: CoreActivities.pageAccess, name: 'Appless Video', des });
    // Sent without a session's token, as GuestSession opens her session only from this answer.
    return this.failure.answerOf(
      this.http.doGet<VerifiedVideoLink>({
        endpoint: ApiEndpoints.verifyVideoToken,
        extraParams: { token },
        hasAuthToken: false,
      }),
    );
  }

  async members(roomId: number, guest: UserData): Promise<CallMember[] | undefined> {
    const answer = await this.failure.answerOf(
      this.http.doGet<{ data?: { allParticipants?: CallMember[] } }>({
        endpoint: ApiEndpoints.getRoomUsers,
        extraParams: {
          targetId: roomId,
          status: AppConstants.notRejected,
          tenantId: guest.tenantId,
          userid: guest.userId,
        },
      }),
    );
    // Keeps a failure apart from an empty list: undefined stays undefined and makes GuestVisit
    // offer a retry, while an answer without participants becomes [] and the call goes on.
    return answer && (answer.data?.allParticipants ?? []);
  }
}
