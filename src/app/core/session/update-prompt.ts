import { Service, inject } from '@angular/core';
import { Questions } from '../ui/questions';
import { StartConstants } from '../constants/start-constants';
import { storageKeys } from '../constants/storage-keys';
import { RELOADED_FOR, checkBuildUpdate, clearCachesAndReload } from '../helpers/build-info';

/** Offers a newer build to those who keep the app open for days. */
@Service()
export class UpdatePrompt {
  private readonly questions = inject(Questions);

  /** Whoever has put it off is not asked again in this tab. */
  async checkBuildHashAndNotify(): Promise<void> {
    if (sessionStorage.getItem(storageKeys.isUpdateSkipped) === StartConstants.trueAsString) return;
    const { hasUpdate } = await checkBuildUpdate();
    if (hasUpdate) await this.showUpdateNotification();
  }

  private async showUpdateNotification(): Promise<void> {
    const isWanted = await this.questions.ask({
      header: 'MESSAGES.NEW_VERSION_AVAILABLE',
      message: 'MESSAGES.UPDATE_AVAILABLE',
      deed: 'BUTTONS.REFRESH_NOW',
      refusal: 'BUTTONS.LATER',
      mustBeAnswered: true,
    });
    if (isWanted) {
      await clearCachesAndReload();
      return;
    }
    sessionStorage.setItem(storageKeys.isUpdateSkipped, StartConstants.trueAsString);
    // Nothing was reloaded, so the next start still may bring the newer build.
    sessionStorage.removeItem(RELOADED_FOR);
  }
}
