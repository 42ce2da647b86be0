import { Service, inject } from '@angular/core';
import { StartConstants } from '../constants/start-constants';
import { storageKeys } from '../constants/storage-keys';
import { RELOADED_FOR, checkBuildUpdate, clearCachesAndReload } from '../helpers/build-info';
import { CommonService } from '../ui/common-service';

/** Offers a newer build to those who keep the app open for days. */
@Service()
export class UpdatePrompt {
  private readonly common = inject(CommonService);

  /** Whoever has put it off is not asked again in this tab. */
  async checkBuildHashAndNotify(): Promise<void> {
    if (sessionStorage.getItem(storageKeys.isUpdateSkipped) === StartConstants.trueAsString) return;
    const { hasUpdate } = await checkBuildUpdate();
    if (hasUpdate) await this.showUpdateNotification();
  }

  private async showUpdateNotification(): Promise<void> {
    const choice = await this.common.showCustomAlert({
      header: 'MESSAGES.NEW_VERSION_AVAILABLE',
      message: 'MESSAGES.UPDATE_AVAILABLE',
      backdropDismiss: false,
      buttons: [
        { text: 'BUTTONS.LATER', role: 'cancel', handler: 'later' },
        { text: 'BUTTONS.REFRESH_NOW', handler: 'refresh' },
      ],
    });
    if (choice === 'refresh') {
      await clearCachesAndReload();
      return;
    }
    sessionStorage.setItem(storageKeys.isUpdateSkipped, StartConstants.trueAsString);
    // Nothing was reloaded, so the next start still may bring the newer build.
    sessionStorage.removeItem(RELOADED_FOR);
  }
}
