/*
 * Offers a newer app and, if the user agrees, opens the store and logs the step. It first waits
 * for the server's configuration, which supplies the wording and the addresses. Without a message
 * or a general address, and after a refusal, nothing is opened or logged.
 */
import { Service, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import {
  ServerConfigService,
  ServerConfiguration,
} from '../../core/server-config/server-config-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { InAppBrowser } from '../../core/device/in-app-browser';
import { PlatformInfo } from '../../core/device/platform-info';
import { decodePercent } from '../../core/helpers/decode-percent';
import { SharedService } from '../../core/state/shared-service';
import { Questions } from '../../core/ui/questions';

type UpgradeMessages = NonNullable<ServerConfiguration['appUpgradeMessages']>;

/** Leads phone users to the store when the server knows of a newer app. */
@Service()
export class AppUpgrade {
  private readonly activity = inject(ActivityService);
  private readonly browser = inject(InAppBrowser);
  /**
   * Made in a field because toObservable needs an injection context, which an async method no
   * longer has after its first await.
   */
  private readonly config = toObservable(inject(ServerConfigService).appConfig);
  private readonly platform = inject(PlatformInfo);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);

  async appConfirmationModal(): Promise<void> {
    const messages = await this.upgradeMessages();
    // Without words and a way to the store there is nothing to offer.
    if (!messages?.contentMessage || !messages.upgradeUrl) return;
    const isAccepted = await this.questions.ask({
      message: messages.contentMessage,
      deed: messages.confirmText || 'BUTTONS.UPDATE',
      refusal: messages.cancelText,
      mustBeAnswered: true,
    });
    if (isAccepted) this.upgradeApp(messages);
  }

  /** The home page may stand before the server's configuration has arrived. */
  private async upgradeMessages(): Promise<UpgradeMessages | undefined> {
    // Takes the first configuration that is not undefined and then stops listening. Until one
    // arrives the offer stays pending, without an error or a time limit.
    const known = await firstValueFrom(this.config.pipe(filter((answer) => answer !== undefined)));
    return known.appUpgradeMessages;
  }

  private upgradeApp(messages: UpgradeMessages): void {
    const { upgradeUrl: url = '', upgradeUrlForIpad } = messages;
    const store = (this.platform.is('ipad') && upgradeUrlForIpad) || url;
    this.browser.openOutside(decodePercent(store));
    // The log takes the general address, still encoded, even when the iPad one was opened, so one
    // update has one name across devices.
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
