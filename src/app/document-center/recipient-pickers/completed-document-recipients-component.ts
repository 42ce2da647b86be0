/*
 * Loads a patient's contacts, lets the user tick some of them and closes the modal with the
 * choice. The rows live in a `PagedList` and the ticks in a signal linked to it, so the ticks
 * start from `chosen` once the rows arrive. The result's shape depends on the page that asked:
 * documents get ids and full records, others the ids alone. Closing without a choice yields
 * undefined, which differs from the empty choice.
 */
import { Component, OnInit, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Observable, map, tap } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { logError } from '../../core/http/log-error';
import { UserService } from '../../core/people/user-service';
import { CommonService } from '../../core/ui/common-service';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { PatientsPeople } from './patients-people';
import {
  type CopyPatient,
  type CopyRecipient,
  type DocumentCopyChoice,
  type FormCopyChoice,
  copyTitleOf,
} from './picker-records';

/** Asks who of a patient's people gets a copy of a document or form once it is completed. */
@Component({
  selector: 'app-completed-document-recipients',
  imports: [HeaderPlainComponent, IonContent, ListStateComponent, TranslatePipe],
  templateUrl: './completed-document-recipients-component.html',
  styleUrl: './completed-document-recipients-component.scss',
})
export class CompletedDocumentRecipientsComponent implements OnInit {
  readonly recipient = input.required<CopyPatient>();
  /** One of `AppConstants.copyDocumentPageName`. */
  readonly pageName = input.required<string>();
  readonly isSkipButtonShow = input(false);
  readonly admissionId = input<number | string>();
  /** User ids, ticked at first. */
  readonly chosen = input<readonly (number | string)[]>([]);

  private readonly common = inject(CommonService);
  private readonly modals = inject(Modals);
  private readonly people = inject(PatientsPeople);
  private readonly users = inject(UserService);

  protected readonly title = computed(() => copyTitleOf(this.pageName()));
  /**
   * All contacts come in a single page, so `isLast` is fixed at true and the list has no further
   * page to ask for.
   */
  protected readonly list = new PagedList<CopyRecipient>({
    fetchPage: () => this.fetchContacts().pipe(map((rows) => ({ rows, isLast: true }))),
    idOf: ({ userId }) => userId,
  });
  /**
   * Can be set by hand, but starts over from `chosen` when the rows or `chosen` change, so a
   * reload drops the user's own ticks. Ids are compared as text: a chosen 7 ticks the row with
   * '7'.
   */
  protected readonly ticked = linkedSignal<readonly CopyRecipient[]>(() => {
    const chosen = this.chosen().map(String);
    return this.list.rows().filter(({ userId }) => chosen.includes(String(userId)));
  });

  /**
   * Fetching reads `recipient`, a required input that has no value yet in the constructor.
   */
  ngOnInit(): void {
    void this.list.load();
  }

  protected onCheckboxChange(row: CopyRecipient, box: HTMLInputElement): void {
    if (!row.isContactable) {
      // The browser has already flipped the box by the time the event arrives, so it must be put
      // back by hand.
      box.checked = false;
      this.common.showToast({ message: 'ERROR_MESSAGES.USER_CANT_BE_SELECTED', color: 'dark' });
      return;
    }
    // The clicked row follows its box and the others keep their state. Filtering the rows keeps
    // the list's order: with C ticked, ticking A gives A, C.
    const wanted = (one: CopyRecipient) =>
      one === row ? box.checked : this.ticked().includes(one);
    this.ticked.set(this.list.rows().filter(wanted));
  }

  protected clearAll(): void {
    this.ticked.set([]);
  }

  protected sendFormRecipients(): void {
    const selectedStaff = [...this.ticked()];
    const ids = selectedStaff.map(({ userId }) => userId);
    const isForDocument = this.pageName() === AppConstants.copyDocumentPageName.documentCenter;
    this.close(isForDocument ? { selectedStaffRoles: ids, selectedStaff } : ids);
  }

  protected close(choice?: DocumentCopyChoice | FormCopyChoice): void {
    void this.modals.close(choice, 'choose-recipient-copy');
  }

  /**
   * Contacts who can't be reached stay in the list, marked, so that a click can explain why. `tap`
   * only logs an error and passes it on, so the list still learns of the failure.
   */
  private fetchContacts(): Observable<CopyRecipient[]> {
    return this.people.fetch(this.recipient(), this.admissionId()).pipe(
      map((people) =>
        people.map((contact) => ({
          ...contact,
          isContactable: this.users.isUserContactable(contact),
        })),
      ),
      tap({ error: logError }),
    );
  }
}
