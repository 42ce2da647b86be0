import { Service, inject } from '@angular/core';
import { type Activity, ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { SharedService } from '../../core/state/shared-service';

type Name = keyof typeof ActivityNames;
/** The steps whose description is called like they are. */
export type CallStep = { [Step in Name]: `${Step}Des` extends Name ? Step : never }[Name];

/** Writes the steps of calls into the activity log. */
@Service()
export class CallActivities {
  private readonly activity = inject(ActivityService);
  private readonly shared = inject(SharedService);

  track(step: CallStep, roomId?: string, data: object = {}): void {
    this.trackAs(ActivityNames[step], ActivityNames[`${step}Des`], roomId, data);
  }

  /** Every description may name the user and the room. */
  trackAs(name: string, desConstant: string, roomId?: string, more: object = {}): void {
    const { displayName, userId } = this.shared.userData() ?? {};
    const data = { displayName, userName: displayName, userId, roomId, roomID: roomId, ...more };
    this.trackText(name, { desConstant, data }, roomId);
  }

  trackText(name: string, des: Activity['des'], linkageId?: string): void {
    // The video service reports a call's end also after the sign-out that ended it.
    if (!this.shared.userData()) return;
    this.activity.trackActivity({ type: ActivityNames.videoCommunication, name, des, linkageId });
  }
}
