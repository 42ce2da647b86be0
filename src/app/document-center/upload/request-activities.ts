import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { SharedService } from '../../core/state/shared-service';

/** Writes the steps of a new request into the activity log. */
@Service()
export class RequestActivities {
  private readonly activities = inject(ActivityService);
  private readonly shared = inject(SharedService);

  /** The sender's name is a value of every sentence, and the linkage unless another is given. */
  track(
    name: string,
    desConstant: string,
    data: Record<string, unknown> = {},
    other: { type?: string; linkageId?: string } = {},
  ): void {
    const displayName = this.shared.userData()?.displayName ?? '';
    this.activities.trackActivity({
      type: ActivityNames.signatureRequest,
      name,
      des: { data: { displayName, ...data }, desConstant },
      linkageId: displayName,
      ...other,
    });
  }
}
