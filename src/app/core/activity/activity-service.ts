import { OnDestroy, Service, inject, signal } from '@angular/core';
import { environment } from '../../../environments/environment';
import { AppIdentity } from '../config/app-identity';
import type { LocalConfig } from '../config/local-config';
import { ServerConfigService } from '../server-config/server-config-service';
import { StartEndpoints } from '../constants/start-endpoints';
import { StartConstants } from '../constants/start-constants';
import { CoreActivities } from '../constants/core-activities';
import { storageKeys } from '../constants/storage-keys';
import { DeviceInfoService } from '../device/device-info-service';
import { PlatformInfo } from '../device/platform-info';
import { isPresent } from '../helpers/blank';
import { parseJson } from '../helpers/json';
import { HttpService } from '../http/http-service';
import { SharedService } from '../state/shared-service';
import { TextService } from '../ui/text-service';
import { setActivityDescription } from '../helpers/fill-template';
import { maskSecrets } from './mask-secrets';
import { VisitedPage, describeLastPages, withPage } from './page-history';

export interface Activity {
  /** Type and name are `ActivityNames`. */
  type?: string;
  name?: string;
  /** A finished text, or a sentence of `ActivityNames` and the values for its places. */
  des?: string | { data: Readonly<Record<string, unknown>>; desConstant: string };
  /** Ties the activity to an object, such as a chat room. */
  linkageId?: string | number;
}

/** Where a report says the device is while its position is unknown; the server wants a position. */
const defaultPosition = { latitude: 36.778259, longitude: -119.417931 };

/** Long enough for a slow phone to draw a page. */
const openingMs = 1000;

/** Reports to the server's activity log what users do and what fails, each report tied to the last. */
@Service()
export class ActivityService implements OnDestroy {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly config = inject(ServerConfigService);
  private readonly platform = inject(PlatformInfo);
  private readonly device = inject(DeviceInfoService);

  /** Visited pages of this tab, each address once. */
  readonly routeHistory = signal<readonly VisitedPage[]>([]);
  /** The page of the last page report, in the log's words. */
  readonly currentPage = signal('');

  private rootActivity = 0;
  private parentActivity = 0;
  private activityHierarchy = '';
  /** Token of the last session whose sign-in was reported. */
  private reportedSession?: string;
  private readonly unsent: { activityName: string }[] = [];
  private sendTimer?: ReturnType<typeof setTimeout>;

  trackActivity(activity: Activity = {}, localConfig = this.config.localConfig()): void {
    this.unsent.push(this.recordOf(activity, localConfig));
    this.sendReports();
  }

  /**
   * Reports what opens a page without holding the page up: a moment after the last of them, or with
   * the next other report.
   */
  trackOpening(activity: Activity): void {
    this.unsent.push(this.recordOf(activity, this.config.localConfig()));
    clearTimeout(this.sendTimer);
    this.sendTimer = setTimeout(() => this.sendReports(), openingMs);
  }

  ngOnDestroy(): void {
    clearTimeout(this.sendTimer);
  }

  private recordOf(activity: Activity, localConfig: LocalConfig) {
    const report = this.setActivityData(activity);
    const user = this.shared.userData();
    if (report.activityName === CoreActivities.userLogin) {
      this.reportedSession = user?.authenticationToken;
    }
    const device = this.device.deviceInfo();
    const [latitude, longitude] = [this.shared.vcLatitude(), this.shared.vcLongitude()];
    const { yes, no } = StartConstants.isGranted;
    const isLocated = isPresent(latitude) || isPresent(longitude);
    return {
      activityName: report.activityName,
      activityType: report.activityType,
      activityDescription: report.activityDescription,
      createdBy: user?.userId,
      rootId: this.rootActivity,
      parentId: this.parentActivity,
      activityHierarchy: this.activityHierarchy,
      appVersion: localConfig.version,
      tenantId: user?.tenantId,
      environment: environment.alias,
      platform: this.platform.platforms,
      testcase: localConfig.developerMode?.testCase,
      linkageId: activity.linkageId,
      latitude: latitude ?? defaultPosition.latitude,
      longitude: longitude ?? defaultPosition.longitude,
      location_enabled: isLocated ? yes : no,
      notification_enabled: report.remoteNotification,
      manufacturer: device?.manufacturer,
      deviceModel: device?.deviceModel,
      device: device?.device,
    };
  }

  private sendReports(): void {
    clearTimeout(this.sendTimer);
    this.sendTimer = undefined;
    this.unsent.splice(0).forEach((record) => this.send(record));
  }

  private send(record: { activityName: string }): void {
    this.http
      .doPost({
        endpoint: StartEndpoints.trackActivity,
        payload: record,
        contentType: 'form',
        parseToString: true,
        responseType: 'text',
        loader: false,
      })
      .subscribe({
        next: (id) => this.continueChain(record.activityName, id),
        // A lost report is not worth a word to the user.
        error: () => undefined,
      });
  }

  setActivityData({ type = '', name = '', des = '' }: Activity) {
    let description =
      typeof des === 'string' ? des : setActivityDescription(des.data, des.desConstant);
    let activityName = name;
    if (type === CoreActivities.pageAccess) {
      const pages = describeLastPages(this.routeHistory());
      activityName ||= CoreActivities.pageNavigation;
      description = setActivityDescription(pages, CoreActivities.page);
      this.currentPage.set(pages.currentPage);
    } else if (type === CoreActivities.exceptionHandler) {
      activityName ||= CoreActivities.apiException;
    }
    const isNotified = this.shared.isPermissionGranted();
    const { enabled, disabled, isGranted } = StartConstants;
    return {
      activityName,
      activityType: type,
      activityDescription: setActivityDescription(
        {
          description: maskSecrets(description),
          date: new Date(),
          bundle: AppIdentity.bundleIdentifier,
          status: isNotified ? enabled : disabled,
          location: isPresent(this.shared.vcLatitude()) ? enabled : disabled,
        },
        CoreActivities.mainActivityDescription,
      ),
      remoteNotification: isNotified ? isGranted.yes : isGranted.no,
    };
  }

  /** Takes up the pages that this tab showed before it was loaded anew. */
  setRouteHistory(): void {
    const stored = parseJson(sessionStorage.getItem(storageKeys.routeHistory) ?? '');
    if (Array.isArray(stored)) this.routeHistory.set(stored as VisitedPage[]);
  }

  /** Adds an entered page to the history that page reports and the next start read. */
  saveRouteData(page: VisitedPage): void {
    const { title } = page.data;
    const data = { ...page.data, title: title ? this.texts.translate(title) : '' };
    this.routeHistory.update((history) => withPage(history, { data, url: page.url }));
    sessionStorage.setItem(storageKeys.routeHistory, JSON.stringify(this.routeHistory()));
  }

  /** The next user's pages and reports have nothing to do with those so far. */
  forgetSession(): void {
    this.sendReports();
    this.forgetHistory();
  }

  /** For a link, whose reports that still wait belong to the session that it opens. */
  forgetHistory(): void {
    this.routeHistory.set([]);
    this.currentPage.set('');
    this.activityHierarchy = '';
    this.reportedSession = undefined;
  }

  /** Called by page headers; the title also names modal pages, which have no address. */
  pageAccess(title: string): void {
    this.trackOpening({
      type: CoreActivities.pageAccess,
      linkageId: title ? this.texts.translate(title) : '',
    });
  }

  /**
   * Called whenever the socket server has let the user in, which it does again after each lost
   * connection. The log shall hold each sign-in once, and the login page has often reported it.
   * @param id the activity that the socket server opened for it
   */
  trackLoginActivity(id: number): void {
    this.continueFrom(id);
    const user = this.shared.userData();
    if (!user || user.authenticationToken === this.reportedSession) return;
    const userName = user.userName ?? user.username;
    this.trackActivity({
      type: CoreActivities.userAccess,
      name: CoreActivities.userLogin,
      des: { data: { userName, activeLogins: '0' }, desConstant: CoreActivities.login },
      linkageId: id || undefined,
    });
  }

  /** The first activity of a chain stays its root; a sign-out ends the chain. */
  setRootActivity(id: number): void {
    if (!this.activityHierarchy) this.rootActivity = id;
  }

  setParentActivity(id: number): void {
    this.parentActivity = id;
    this.activityHierarchy = id === this.rootActivity ? `${id}` : `${this.rootActivity},${id}`;
  }

  private continueChain(name: string, reply: string): void {
    if (name === CoreActivities.userLogout || name === CoreActivities.sessionTimeout) {
      this.activityHierarchy = '';
    } else {
      this.continueFrom(Number(reply));
    }
  }

  private continueFrom(id: number): void {
    if (!id) return;
    this.setRootActivity(id);
    this.setParentActivity(id);
  }
}
