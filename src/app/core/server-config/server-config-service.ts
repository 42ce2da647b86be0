import { Service, inject, signal } from '@angular/core';
import { StartEndpoints } from '../constants/start-endpoints';
import { storageKeys } from '../constants/storage-keys';
import { parseJsonDeep } from '../helpers/json';
import { HttpService } from '../http/http-service';
import { LocalConfig, localConfig } from '../config/local-config';

/** What the servers say about the app itself; the same for everyone, signed in or not. */
export interface ServerConfiguration {
  configurations?: { allowedFileFormat?: string[]; [setting: string]: unknown };
  /** Settings of one edition of the app, by its bundle identifier. */
  themes?: Record<string, { redirect_uri?: string } | undefined>;
  appUpgradeMessages?: {
    contentMessage?: string;
    cancelText?: string;
    confirmText?: string;
    upgradeUrl?: string;
    upgradeUrlForIpad?: string;
  };
  feedbackSubmittedSuccess?: string;
  applessLinkAlreadyInUse?: string;
  videoApplessExpiry?: string;
  videoApplessMessage?: string;
  [field: string]: unknown;
}

@Service()
export class ServerConfigService {
  private readonly http = inject(HttpService);
  private readonly fromServer = signal<ServerConfiguration | undefined>(undefined);
  private readonly local = signal<LocalConfig>(localConfig);

  /** Unset until the first answer; readers have defaults of their own. */
  readonly appConfig = this.fromServer.asReadonly();
  readonly localConfig = this.local.asReadonly();

  /** The last answer serves at once, also without a network, while a fresh one is fetched. */
  getConfiguration(): void {
    const stored = parseJsonDeep(localStorage.getItem(storageKeys.appConfig));
    if (stored) this.fromServer.set(stored);

    const request = { endpoint: StartEndpoints.configuration, hasAuthToken: false, loader: false };
    this.http.doGet<ServerConfiguration | null>(request).subscribe({
      next: (answer) => {
        if (!answer || typeof answer !== 'object') return;
        this.fromServer.set(answer);
        localStorage.setItem(storageKeys.appConfig, JSON.stringify(answer));
      },
      error: () => undefined, // The interceptor has told the user.
    });
  }

  /** What the device keeps under `localConfig`, such as a tester's mode, stands above the build's. */
  getConfigurationLocal(): void {
    const stored = parseJsonDeep(localStorage.getItem(storageKeys.localConfig));
    this.local.set({ ...localConfig, ...stored });
  }
}
