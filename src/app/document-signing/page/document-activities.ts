/*
 * Adds the user's display name to the data of an activity and hands it to the activity service.
 * The name is read anew for each report, so it follows changes of the shared user data.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { SharedService } from '../../core/state/shared-service';

/** Reports the steps of designing and signing, each with the name of the user. */
@Service()
export class DocumentActivities {
  private readonly activities = inject(ActivityService);
  private readonly shared = inject(SharedService);

  get displayName(): string {
    return this.shared.userData()?.displayName ?? '';
  }

  track(
    name: string,
    desConstant: string,
    values: Record<string, unknown>,
    linkageId?: string,
    type: string = ActivityNames.signatureRequest,
  ): void {
    // The values are spread last, so a `displayName` among them replaces the user's.
    const data = { displayName: this.displayName, ...values };
    this.activities.trackActivity({ type, name, des: { data, desConstant }, linkageId });
  }
}
