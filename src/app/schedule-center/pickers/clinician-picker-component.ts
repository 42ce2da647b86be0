import { Component, OnInit, inject, input } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import { injectClose } from '../inject-close';
import type { VisitUserRow } from '../visit.records';
import { PickerComponent } from './picker-component';
import { pagedUserList } from './user-list';

export interface UserChoice {
  userId: Id;
  type: string;
  name: string;
}

/** Picks one clinician. */
@Component({
  selector: 'app-filter',
  imports: [PickerComponent],
  template: `
    <app-picker
      headerTitle="TITLES.CLINICIAN"
      rowId="selected-user-item-"
      [list]="users"
      [nameOf]="nameOf"
      [isChosen]="isChosen"
      [isEmphasised]="isMe"
      (searched)="loadUsers($event)"
      (searchReset)="loadUsers('')"
      (tapped)="selectUser($event)"
      (closed)="close()"
    />
  `,
})
export class ClinicianPickerComponent implements OnInit {
  /** `staffs`, `partners` or `staffPartner`. */
  readonly type = input('');
  readonly siteId = input<Id>('');
  readonly userId = input<Id>('');

  private readonly texts = inject(TextService);
  private readonly ownId = String(inject(SharedService).userData()?.userId);

  protected readonly close = injectClose<UserChoice>();
  protected readonly users = pagedUserList();
  protected readonly isMe = (row: VisitUserRow) => String(row.userid) === this.ownId;
  protected readonly isChosen = (row: VisitUserRow) => String(row.userid) === String(this.userId());
  protected readonly nameOf = (row: VisitUserRow) =>
    [
      this.renderNameOfUser(row, this.isMe(row) ? this.texts.translate('LABELS.USER_ME') : ''),
      // Two may have the same name.
      row.user_job_type && `(${row.user_job_type})`,
    ]
      .filter(Boolean)
      .join(' ');

  ngOnInit(): void {
    this.loadUsers('');
  }

  protected loadUsers(searchKeyword: string): void {
    const [type, siteId] = [this.type() ?? '', this.siteId() ?? ''];
    void this.users.load({ ...AppConstants.scheduleFilterParams, type, siteId, searchKeyword });
  }

  protected selectUser(row: VisitUserRow): void {
    this.close({ userId: row.userid, type: this.type(), name: this.renderNameOfUser(row) });
  }

  private renderNameOfUser(row: VisitUserRow, me = ''): string {
    const isPartner = row.user_type === AppConstants.partner;
    const partner = isPartner ? `(${this.texts.translate('GENERAL.PARTNER')})` : '';
    return [row.displayname, me.trim(), partner].filter(Boolean).join(' ');
  }
}
