import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { HelpWidget, HelpWidgetPage } from '../../core/device/help-widget';
import { PlatformInfo } from '../../core/device/platform-info';
import { getCssVariable } from '../../core/config/css-variable';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { helpCenterGroups } from './help-center-groups';

/** The help centre that lies over the pages, with articles for the user's kind of work. */
@Service()
export class HelpCenter {
  private readonly common = inject(CommonService);
  private readonly platform = inject(PlatformInfo);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly widget = inject(HelpWidget);

  /** Set while the widget is taken to be open: it does not tell when the user closes it. */
  private openWidget?: HelpWidgetPage;

  readonly isAvailable = this.widget.isAvailable;

  constructor() {
    this.shared.onSessionEnd(() => this.close());
  }

  /** Fetches the widget ahead of its use and tells it who is using the app now. */
  async initializeElevio(): Promise<HelpWidgetPage | undefined> {
    try {
      const widget = await this.widget.load();
      const user = this.shared.userData();
      widget.setSettings({
        hideLauncher: true,
        disableDevelopmentWarnings: true,
        main_color: getCssVariable('--ion-color-primary'),
      });
      widget.setUser({
        first_name: `${user?.userId} - ${user?.tenantName}`,
        groups: this.groups(),
      });
      return widget;
    } catch {
      return undefined;
    }
  }

  /** Answers whether it opened. */
  async enableHelpCenter(): Promise<boolean> {
    const session = this.shared.endedSessions;
    const widget = await this.initializeElevio();
    if (session !== this.shared.endedSessions) return false;
    if (!widget) {
      this.common.showMessage('ERROR_MESSAGES.HELP_CENTER');
      return false;
    }
    this.openWidget = widget;
    widget.enable();
    widget.open();
    return true;
  }

  close(): void {
    this.openWidget?.close();
    this.openWidget = undefined;
  }

  private groups(): string[] {
    const { patient, partner, staff } = AppConstants.inviteTab;
    const [kind, key] = this.settings.loggedUserIsPatient()
      ? [patient, ConfigKeys.elevioPatient]
      : this.settings.loggedUserIsPartner()
        ? [partner, ConfigKeys.elevioPartner]
        : [staff, ConfigKeys.elevioStaff];
    const isWeb = this.platform.platformValue === 'web';
    return helpCenterGroups(isWeb, kind, this.settings.getConfigValue(key));
  }
}
