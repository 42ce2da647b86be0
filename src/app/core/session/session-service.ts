import { Service, inject, signal } from '@angular/core';
import { SharedService } from '../state/shared-service';
import { UserData, UserSite } from '../state/user-data';

export interface SessionDataReply {
  /** 401 and 505 mean that the session is gone. */
  status: number;
  /** Missing when the token holds no session. */
  response?: UserData;
}

export interface ClientTimeParams {
  date: string;
  dayNumber: string;
  currentTime: string;
  clientLoginedTimeZone: number;
  platform: string;
}

/** Operations that belong to a session rather than to a page. */
@Service()
export class SessionService {
  private readonly shared = inject(SharedService);

  /** The one record of the signed-in user, the same signal as the shared state's. */
  readonly userData = this.shared.userData;
  /** Shows the full-screen loader while it is decided where the user starts. */
  readonly sessionLoader = signal(false);
  readonly applessMessagingFlow = signal(false);
  readonly tokenData = signal<unknown>(undefined);
  /** What is left of the session while the countdown shows. */
  readonly min = signal(0);
  readonly sec = signal(0);

  getSessionData(_applessAuthentication = false): Promise<SessionDataReply> {
    return Promise.reject(new Error('not reached'));
  }

  setExtraParams(): ClientTimeParams {
    return {
      date: '',
      dayNumber: '',
      currentTime: '',
      clientLoginedTimeZone: 0,
      platform: '',
    };
  }

  resetLocalStorage(): void {}

  setBrandedConfig(): void {}

  setDefaultSelectedIds(_sites: readonly UserSite[]): void {}
}
