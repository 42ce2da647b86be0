import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ChatThreadType, ChatThreadTypeNumber } from '../constants/chat-enumerations';
import { RoutePaths } from '../constants/route-paths';
import { storageKeys } from '../constants/storage-keys';
import { PersistentService } from '../storage/persistent-service';

const numbers: Readonly<Record<string, number>> = {
  ...ChatThreadTypeNumber,
  // The table knows this kind by its short name only, and messages carry either.
  [ChatThreadType.STAFF_TO_STAFF]: ChatThreadTypeNumber.staff,
};

/** The kinds of threads to which the user has narrowed the inbox. */
@Service()
export class ThreadTypeFilter {
  private readonly persistent = inject(PersistentService);
  private readonly router = inject(Router);

  /** Whether news of a thread concern the inbox as it is filtered; other pages take them all. */
  updateInboxOnThreadTypeFilter(update: { chatThreadType?: string } | undefined): boolean {
    const [page] = this.router.url.split(/[?#]/);
    if (!update?.chatThreadType || page !== RoutePaths.activeMessages) return true;
    const { chatThreadTypes } =
      this.persistent.getPersistentData<{ chatThreadTypes?: readonly (number | string)[] }>(
        storageKeys.activeMessageFilterKeys,
      ) ?? {};
    if (!chatThreadTypes?.length) return true;
    return chatThreadTypes.map(Number).includes(numbers[update.chatThreadType]);
  }
}
