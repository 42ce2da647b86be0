/*
 * Lists the existing users that a check has found and lets one be picked. A tap only stores the
 * choice; `proceedInvite` then puts it to `chooserRefusal` and closes the modal with the user or
 * with null. The caller can't tell a refusal from a cancel by the result, so the reason is shown
 * from here.
 */
import { TitleCasePipe } from '@angular/common';
import { Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { ServerPaths } from '../../core/constants/server-paths';
import { formatCalendarDay } from '../../core/helpers/dates';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import type { DuplicateUser, InviteTab } from '../enrolment.records';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { chooserRefusal, detailLines } from './chooser-rules';

/** Existing users who may be the invitee. Closes with the one who may be invited again, or null. */
@Component({
  selector: 'app-duplicate-patients',
  imports: [HeaderPlainComponent, IonContent, TitleCasePipe, TranslatePipe],
  templateUrl: './duplicate-patients-component.html',
  styleUrl: './duplicate-patients-component.scss',
})
export class DuplicatePatientsComponent {
  readonly duplicates = input.required<readonly DuplicateUser[]>();
  readonly currentInviteTab = input.required<InviteTab>();

  private readonly modals = inject(Modals);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly dialogs = inject(EnrolmentDialogs);

  protected readonly selectedObj = signal<DuplicateUser | undefined>(undefined);
  /**
   * Works out each row's texts once per list and not at every rendering. `user` stays the object
   * from the input, and an empty avatar falls back to the default picture as well as a missing
   * one.
   */
  protected readonly duplicateList = computed(() =>
    this.duplicates().map((user) => ({
      user,
      picture:
        environment.apiServer +
        ServerPaths.profilePicPath +
        (user.avatar || AppConstants.defaultProfilePic),
      born: formatCalendarDay(user.dob),
      details: detailLines(user, (key) => this.texts.translate(key)),
    })),
  );

  /**
   * Both ways out share this one wrapped function, so proceeding and cancelling can't each close a
   * modal at the same time.
   */
  private readonly close = oneAtATime(async (data: DuplicateUser | null) => {
    await this.modals.close({ data });
  });

  protected selectedUser(user: DuplicateUser): void {
    this.selectedObj.set(user);
  }

  protected async proceedInvite(): Promise<void> {
    const user = this.selectedObj();
    // Nothing is closed here: the list stays open for a choice.
    if (!user) return this.dialogs.tell({ key: 'VALIDATION_MESSAGES.SELECT_A_USER' });
    const refusal = chooserRefusal(user, this.currentInviteTab(), this.shared.userData()?.tenantId);
    // The refusal waits until the modal is gone, so that its message appears over the page and not
    // over a closing list.
    await this.close(refusal ? null : user);
    if (refusal) this.dialogs.tell(refusal);
  }

  protected cancel(): void {
    void this.close(null);
  }
}
