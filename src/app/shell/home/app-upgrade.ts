import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ServerConfigService } from '../../core/config/server-config-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { PlatformInfo } from '../../core/device/platform-info';
import { decodePercent } from '../../core/helpers/decode-percent';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';

type UpgradeMessages = NonNullable<
  ReturnType<ServerConfigService['appConfig']>
>['appUpgradeMessages'];

/** Leads phone users to the store when the server knows of a newer app. */
@Service()
export class AppUpgrade {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly config = inject(ServerConfigService);
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);

  async appConfirmationModal(): Promise<void> {
    const messages = this.config.appConfig()?.appUpgradeMessages;
    // Without words and a way to the store there is nothing to offer.
    if (!messages?.contentMessage || !messages.upgradeUrl) return;
    const isAccepted = await this.common.showAlert<boolean>({
      message: messages.contentMessage,
      backDrop: false,
      buttons: [
        { text: messages.cancelText, confirm: false, class: 'warn-btn alert-cancel' },
        { text: messages.confirmText, confirm: true, class: 'warn-btn alert-update' },
      ],
    });
    if (isAccepted) this.upgradeApp(messages);
  }

  private upgradeApp(messages: NonNullable<UpgradeMessages>): void {
    const { upgradeUrl: url = '', upgradeUrlForIpad } = messages;
    const store = (this.platform.is('ipad') && upgradeUrlForIpad) || url;
    // On the phone this leaves the app for the system's browser, which opens the store.
    window.open(decodePercent(store), '_system');
    this.activity.trackActivity({
      type: ActivityNames.appUpdate,
      name: ActivityNames.updateApp,
      des: {
        data: { displayName: this.shared.userData()?.displayName, url },
        desConstant: ActivityNames.representiveConfirm,
      },
    });
  }
}
