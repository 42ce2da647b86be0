import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { ServerPaths } from '../constants/server-paths';
import { HttpService } from '../http/http-service';
import { UserData } from '../state/user-data';

/** Video calls themselves, as the video area provides them once it is there. */
export interface VideoCallArea {
  /** Listens for incoming calls. */
  callAllFunction(): void;
  /** Follows the call sounds and the video client's own events. */
  videoConnectEvents(): void;
  checkVideoPluginLoaded(): boolean;
  init(platform: string, options: { maxParticipants: number; userData: UserData }): void;
}

/**
 * What start and sign-in ask of video calls. The access token is the server's; all else is handed on
 * to the video area, and asks nothing of anybody until that area has put itself into `area`.
 */
@Service()
export class VideoCallLink implements VideoCallArea {
  private readonly http = inject(HttpService);

  area?: VideoCallArea;
  /** The phone's player holds the call sounds. */
  audioAssetPreloaded = false;

  callAllFunction(): void {
    this.area?.callAllFunction();
  }

  videoConnectEvents(): void {
    this.area?.videoConnectEvents();
  }

  checkVideoPluginLoaded(): boolean {
    return this.area?.checkVideoPluginLoaded() ?? false;
  }

  init(platform: string, options: { maxParticipants: number; userData: UserData }): void {
    this.area?.init(platform, options);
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
}
