import { Service } from '@angular/core';
import { Observable, of } from 'rxjs';
import { UserData } from '../state/user-data';

/** What the rest of the app asks of video calls; the video area takes these over. */
@Service()
export class VideoCallLink {
  /** The phone's player holds the call sounds. */
  audioAssetPreloaded = false;

  callAllFunction(): void {}

  videoConnectEvents(): void {}

  checkVideoPluginLoaded(): boolean {
    return false;
  }

  init(_platform: string, _options: { maxParticipants: number; userData: UserData }): void {}

  generateVidyoTocken(_request: {
    source: string;
    userName: string;
  }): Observable<{ token: string }> {
    return of();
  }
}
