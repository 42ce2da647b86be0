/*
 * Passes form activities on to `ActivityService`, adding the current user's name and a default
 * type. It keeps no state of its own.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../core/activity/activity-service';
import { ActivityNames } from '../core/constants/activity-names';
import { SharedService } from '../core/state/shared-service';

export type ActivityData = Readonly<Record<string, unknown>>;

/** Records what the user does with forms. */
@Service()
export class FormActivities {
  private readonly activities = inject(ActivityService);
  private readonly shared = inject(SharedService);

  /** The user's `displayName` is added to the data. */
  track(
    name: string,
    desConstant: string,
    data: ActivityData,
    type: string = ActivityNames.forms,
  ): void {
    const displayName = this.shared.userData()?.displayName;
    // `data` is spread last, so a `displayName` given by the caller replaces the user's. Without
    // user data the name is undefined.
    this.activities.trackActivity({
      type,
      name,
      des: { data: { displayName, ...data }, desConstant },
    });
  }
}
