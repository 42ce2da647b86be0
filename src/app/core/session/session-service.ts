import { Service, inject, signal } from '@angular/core';
import { catchError, firstValueFrom, map, of, throwError } from 'rxjs';
import { environment } from '../../../environments/environment';
import { StartEndpoints } from '../constants/start-endpoints';
import { StorageKey, keysKeptAtSessionEnd, storageKeys } from '../constants/storage-keys';
import { PlatformInfo } from '../device/platform-info';
import { RELOADED_FOR } from '../helpers/build-info';
import { HttpRequestOptions } from '../http/http-request-options';
import { HttpService } from '../http/http-service';
import { BusyOverlay } from '../state/busy-overlay';
import { SharedService } from '../state/shared-service';
import { UserData, UserSite } from '../state/user-data';
import { isVirtualSession } from '../storage/web-storage';
import { clientTime, serverWallTime } from './client-time';

export interface SessionDataReply {
  /** One of `sessionGone`, or anything else. */
  status: number;
  /** Missing when the token holds no session. */
  response?: UserData;
}

/** The session endpoint's words for a session that is gone. */
export const sessionGone: readonly number[] = [401, 505];

/** What belongs to a session rather than to a page. */
@Service()
export class SessionService {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  readonly platformValue = inject(PlatformInfo).platformValue;
  /** What else outlasts a session that ended by itself: on phones `UnsentOnPhone` moves it on. */
  readonly keptDrafts: readonly StorageKey[] =
    this.platformValue === 'web' ? [] : [storageKeys.drafts];
  /** The one record of the signed-in user, the same signal as the shared state's. */
  readonly userData = this.shared.userData;
  /** Shows the full-screen loader, for instance while it is decided where the user starts. */
  readonly sessionLoader = inject(BusyOverlay).isStartingSession;
  readonly applessMessagingFlow = signal(false);
  readonly tokenData = signal<unknown>(undefined);
  /** Minutes and seconds left while the countdown of an idle session shows. */
  readonly min = signal(0);
  readonly sec = signal(0);

  /** Asks the server whose session the stored token is. */
  getSessionData(
    applessAuthentication = false,
    options: Pick<HttpRequestOptions, 'loader' | 'skipErrorHandling'> = {},
  ): Promise<SessionDataReply> {
    const reply = this.http.doGet<SessionDataReply | null>({
      ...options,
      endpoint: StartEndpoints.getUserSessionDataByToken,
      extraParams: {
        ...this.setExtraParams(),
        ...(applessAuthentication && { applessAuthentication }),
      },
    });
    // A server in trouble may answer with nothing at all, and the app's start must survive that.
    return firstValueFrom(
      reply.pipe(
        map((record) => record ?? { status: 0 }),
        catchError((error: Partial<SessionDataReply> | null) => {
          const { status = 0 } = Object(error) as Partial<SessionDataReply>;
          return sessionGone.includes(status) ? of({ status }) : throwError(() => error);
        }),
      ),
    );
  }

  /** The user's clock, shifted to the server's zone. */
  setExtraParams() {
    const time = clientTime(serverWallTime(environment.timezone));
    return { ...time, dayNumber: String(time.dayNumber), platform: this.platformValue };
  }

  /** What a link left for its session. That of the home page can be taken up again by its link. */
  forgetLink(): void {
    this.applessMessagingFlow.set(false);
    this.tokenData.set(undefined);
    const user = this.userData();
    const { appLessHomeToken } = storageKeys;
    if (user && localStorage.getItem(appLessHomeToken) === user.authenticationToken) {
      localStorage.removeItem(appLessHomeToken);
    }
  }

  /**
   * Clears both stores but for what belongs to the device; a virtual session leaves the local one.
   * Messages that wait may be somebody else's: `removeUnsent` takes those of one user.
   */
  resetLocalStorage(kept: readonly StorageKey[] = []): void {
    const always = [storageKeys.failedMessages, ...kept];
    if (!isVirtualSession()) clearExcept(localStorage, [...keysKeptAtSessionEnd, ...always]);
    this.resetSessionStorage(always);
  }

  resetSessionStorage(kept: readonly StorageKey[] = []): void {
    // Forgotten, it would let the tab reload again and again for one build.
    clearExcept(sessionStorage, [RELOADED_FOR, ...kept]);
  }

  /** Remembers the sites that lists filter by. */
  setDefaultSelectedIds(sites: readonly UserSite[]): void {
    if (sites.length) this.setSelectedSites(sites.map(({ id }) => id));
  }

  setSelectedSites(ids: readonly number[]): void {
    localStorage.setItem(storageKeys.selectedSites, JSON.stringify(ids));
  }

  /**
   * Takes a saved profile into the session's record. Only what changed: settings may have been
   * pushed while the save was on its way, or its user may have signed out.
   */
  resetSessionProfileData({ userId }: UserData, changes: Partial<UserData>): void {
    this.userData.update((user) => (user?.userId === userId ? { ...user, ...changes } : user));
  }
}

function clearExcept(storage: Storage, keys: readonly string[]): void {
  const kept = keys.map((key) => [key, storage.getItem(key)] as const);
  storage.clear();
  for (const [key, value] of kept) {
    if (value) storage.setItem(key, value);
  }
}
