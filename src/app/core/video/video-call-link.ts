import { Service, inject } from '@angular/core';
import { Observable, Subject } from 'rxjs';
import { LazyArea, areaToken } from '../areas/lazy-area';
import { StartEndpoints } from '../constants/start-endpoints';
import { ServerPaths } from '../constants/server-paths';
import { HttpService } from '../http/http-service';
import { UserData } from '../state/user-data';
import type { OnGoingVideoCall, RoomCallArea } from './room-call-area';

/** What the start of the app and of a session ask of video calls. */
interface SessionCallArea {
  /** Listens for incoming calls. */
  callAllFunction(): void;
  /** Follows the events of the iOS app's video plugin. */
  videoConnectEvents(): void;
  checkVideoPluginLoaded(): boolean;
  init(platform: string, options: { maxParticipants: number; userData: UserData }): void;
}

export type ApplessVideoReport =
  | { action: string; userid: number | string; token: string }
  | { action: string; chatroom: string; status: string };

/** Video calls themselves, as the video area provides them. */
export type VideoCallArea = SessionCallArea & RoomCallArea;

export const VIDEO_CALL_AREA = areaToken<VideoCallArea>('video calls');

/**
 * What the rest of the app asks of video calls. The access token is the server's; all else is handed
 * on to the video area.
 */
@Service()
export class VideoCallLink implements SessionCallArea {
  private readonly http = inject(HttpService);

  readonly area = new LazyArea(VIDEO_CALL_AREA);
  // The video area alone listens to the socket's call events, and hands these on to chat rooms.
  readonly onGoingVideoCall = new Subject<OnGoingVideoCall>();
  readonly exitVideoChat = new Subject<void>();
  readonly videoCallEndByInitiator = new Subject<{ chatroomId: number | string }>();
  private wantsConnectEvents = false;

  callAllFunction(): void {
    this.tell((area) => area.callAllFunction());
  }

  /** The app asks at its start, but the login page has no use for the code: it waits for a session. */
  videoConnectEvents(): void {
    const area = this.area.loaded();
    if (area) area.videoConnectEvents();
    else this.wantsConnectEvents = true;
  }

  checkVideoPluginLoaded(): boolean {
    return this.area.loaded()?.checkVideoPluginLoaded() ?? false;
  }

  init(platform: string, options: { maxParticipants: number; userData: UserData }): void {
    this.tell((area) => area.init(platform, options));
  }

  /** A call for somebody who signs in: the user must not wait for it, nor hear of its failure. */
  generateVidyoTocken(request: {
    source: string;
    userName: string;
  }): Observable<{ token: string }> {
    return this.http.doPost<{ token: string }>({
      endpoint: ServerPaths.generateVidyoTocken,
      payload: request,
      loader: false,
      skipErrorHandling: true,
    });
  }

  /**
   * Reports who joins or leaves a call by link; nobody waits for it. A guest's report names her own
   * token, because it may follow her sign-out.
   */
  updateToAppLessVideo(report: ApplessVideoReport): void {
    this.http
      .doPost({
        endpoint: StartEndpoints.updateAppLessVideoStatus,
        payload: report,
        hasAuthToken: !('token' in report),
        loader: false,
        skipErrorHandling: true,
      })
      .subscribe({ error: () => undefined });
  }

  private tell(use: (area: VideoCallArea) => void): void {
    void this.area.call((area) => {
      if (this.wantsConnectEvents) area.videoConnectEvents();
      this.wantsConnectEvents = false;
      use(area);
    });
  }
}
