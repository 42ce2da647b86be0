/*
 * Holds the video token in a signal and in storage, and fetches a new one on request. WebMedia
 * reads it for each connection and renews it when the service refuses it as invalid.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { storageKeys } from '../../core/constants/storage-keys';
import { SharedService } from '../../core/state/shared-service';
import { getStorageItem, setStorageItem } from '../../core/storage/web-storage';
import { VideoCallLink } from '../../core/video/video-call-link';

/** The token with which the video service lets the user in. It never gets the session's. */
@Service()
export class VideoTokens {
  private readonly link = inject(VideoCallLink);
  private readonly shared = inject(SharedService);

  current(): string {
    // After a reload the signal is empty, and the stored copy serves instead.
    return this.shared.vidyoToken() || getStorageItem(storageKeys.vidyoToken);
  }

  /** Whether a new one came. */
  async renew(source: string): Promise<boolean> {
    const user = this.shared.userData();
    if (!user) return false;
    const session = this.shared.endedSessions;
    const userName = `${user.displayName}-${user.tenantName}`;
    const answer = await firstValueFrom(this.link.generateVidyoTocken({ source, userName })).catch(
      () => undefined,
    );
    // If endedSessions changed while the request ran, the token belongs to an earlier session and
    // must not be stored for the next one.
    if (!answer?.token || session !== this.shared.endedSessions) return false;
    this.shared.vidyoToken.set(answer.token);
    setStorageItem({ key: storageKeys.vidyoToken, value: answer.token });
    return true;
  }
}
