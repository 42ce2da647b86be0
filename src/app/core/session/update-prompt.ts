import { Service, inject } from '@angular/core';
import { StartConstants } from '../constants/start-constants';
import { storageKeys } from '../constants/storage-keys';
import { checkBuildUpdate, clearCachesAndReload, hasReloadedFor } from '../helpers/build-info';
import { Questions } from '../ui/questions';
import { UnsavedInput } from '../unsent/unsaved-input';

/** Offers a newer build to those who keep the app open for days. */
@Service()
export class UpdatePrompt {
  private readonly questions = inject(Questions);
  private readonly unsaved = inject(UnsavedInput);
  private isAsking = false;

  /** Whoever has put it off is not asked again in this tab. */
  async checkBuildHashAndNotify(): Promise<void> {
    if (sessionStorage.getItem(storageKeys.isUpdateSkipped) === StartConstants.trueAsString) return;
    const { hasUpdate, serverBuildInfo } = await checkBuildUpdate();
    if (hasUpdate && !hasReloadedFor(serverBuildInfo)) await this.showUpdateNotification();
  }

  async showUpdateNotification(): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    const isWanted = await this.questions
      .ask({
        header: 'MESSAGES.NEW_VERSION_AVAILABLE',
        message: 'MESSAGES.UPDATE_AVAILABLE',
        deed: 'BUTTONS.REFRESH_NOW',
        refusal: 'BUTTONS.LATER',
        mustBeAnswered: true,
      })
      .finally(() => (this.isAsking = false));
    if (!isWanted) {
      sessionStorage.setItem(storageKeys.isUpdateSkipped, StartConstants.trueAsString);
      return;
    }
    await this.unsaved.save();
    // Nobody waits for it: the browser asks first where input would be lost, and the user may stay.
    void clearCachesAndReload();
  }
}
