/*
 * Shows, searches, changes and removes the addresses of one owner, a patient with an optional
 * admission. An effect loads the list anew whenever the owner changes, and each fetched page
 * passes through `withBegun`, which keeps rows with unsaved text. A save first fetches the address
 * again, merges the user's edit with what others changed, sends it, and then puts the result in
 * the list. Since the owner can change during any of these waits, `update` compares the owner it
 * started with to the present one before it writes or touches the list.
 */
import {
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
  viewChildren,
} from '@angular/core';
import { Observable, map } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameId } from '../../core/helpers/ids';
import { isSameRecord } from '../../core/helpers/objects';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { toShow } from '../../core/http/awaited';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { ConcurrentChanges } from '../../core/ui/concurrent-changes';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { NamedPatient } from '../shared/patient-record';
import { SearchRowComponent } from '../shared/search-row-component';
import { AddressChangeReply, AddressClient, AddressSearchParams } from './address-client';
import { AddressRowComponent } from './address-row-component';
import {
  AddressEdit,
  PatientAddressRecord,
  addressNames,
  categoryOf,
  toEdit,
  withEdit,
} from './address-rules';

/** The addresses of a patient, or of one admission, for a page to embed. */
@Component({
  selector: 'app-address-list',
  imports: [AddressRowComponent, ListStateComponent, SearchRowComponent],
  templateUrl: './address-list-component.html',
  styles: `
    @use '../shared/patient-styles' as patient;

    div {
      @include patient.rows;
    }
  `,
})
export class AddressListComponent {
  readonly patientID = input.required<number | string>();
  readonly admissionID = input<number | string | null>();
  readonly patientActivityDetails = input<NamedPatient | null>();

  private readonly activity = inject(ActivityService);
  private readonly addresses = inject(AddressClient);
  private readonly common = inject(CommonService);
  private readonly concurrent = inject(ConcurrentChanges);
  private readonly failures = inject(Failures);
  private readonly questions = inject(Questions);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  protected readonly isEditable = computed(() => !this.settings.loggedUserIsPatient());
  protected readonly isSearch = signal(false);
  protected readonly typedText = signal('');
  /**
   * A search has no further pages, so its reply is passed on as the last one. `withBegun` runs
   * when the reply arrives, not when the request is sent, and so also keeps what was typed while
   * waiting.
   */
  protected readonly list = new PagedList<PatientAddressRecord, AddressSearchParams>({
    idOf: ({ id }) => id,
    fetchPage: ({ query, context }) =>
      this.addresses
        .search(query, context ?? toShow)
        .pipe(map((rows) => ({ rows: this.withBegun(rows), isLast: true }))),
  });
  /**
   * The text of the query that the list holds, and '' before there is one. `fetchLatest` uses it
   * to repeat the search that found the address.
   */
  protected readonly searchString = computed(() => this.list.query()?.searchText ?? '');
  private readonly rows = viewChildren(AddressRowComponent);
  /**
   * Each computation gives a new object, and it is computed again only when an input changes. So
   * `!==` between two readings tells that the page has moved on to another owner, without
   * comparing ids. A missing admission becomes ''.
   */
  private readonly owner = computed(() => ({
    patientId: this.patientID(),
    admissionId: String(this.admissionID() ?? ''),
  }));

  constructor() {
    effect(() => {
      const owner = this.owner();
      // Only `owner` may restart this effect. Without `untracked`, signals read while loading
      // would become dependencies too, and a change in them could reset the search.
      untracked(() => {
        this.isSearch.set(false);
        this.typedText.set('');
        void this.list.load({ ...owner, searchText: '' });
      });
    });
    inject(DestroyRef).onDestroy(() => this.list.clear());
  }

  hasUnsavedInput(): boolean {
    return this.rows().some((row) => row.hasUnsavedInput());
  }

  protected search(searchText: string): void {
    void this.list.refresh({ ...this.owner(), searchText });
  }

  protected readonly update = oneAtATime(
    async (address: PatientAddressRecord, edit: Record<'loaded' | 'input', AddressEdit>) => {
      // Both are read before the first wait, so that the request and the report concern the
      // patient for whom the user pressed save.
      const [owner, people] = [this.owner(), this.people()];
      const latest = await this.fetchLatest(address, owner);
      if (!latest) return;
      // `loaded` is what the form started from, `input` what the user made of it and `latest` what
      // is stored now. Comparing the three tells the user's changes from those of others.
      const records = { ...edit, latest: toEdit(latest) };
      const merged = await this.concurrent.merge({ ...addressNames, ...records });
      // The merge may end without a result, and the page may show another owner by now. In both
      // cases nothing has been sent yet, so the save can simply stop.
      if (!merged || owner !== this.owner()) return;
      if (!(await this.change(this.addresses.update(latest, merged, owner.patientId)))) return;
      // Reported before the owner is compared again, because the change has been made whichever
      // patient is on the page now. What follows would put the address in the wrong list.
      this.report('update', ActivityNames.patientAddressUpdateDesc, people);
      if (owner !== this.owner()) return;
      // The saved address shows even if the list can't be fetched again.
      this.list.replace(withEdit(latest, merged));
      // Comes after `replace`: the row has then got a new object and lost its form. Were it still
      // open with its text, `withBegun` would take it for unsaved and keep the old address.
      void this.list.refreshQuietly();
    },
  );

  protected async remove(address: PatientAddressRecord): Promise<void> {
    const people = this.people();
    const isSure = await this.questions.ask({
      message: 'MESSAGES.DELETE_PATIENT_ADDRESS_DETAILS',
      params: { name: people.patientName },
      deed: 'BUTTONS.REMOVE',
    });
    if (!isSure) return;
    // Somebody else may have been quicker.
    if (!(await this.change(this.addresses.remove(address))))
      return void this.list.refreshQuietly();
    // The label is translated for the report, so it names the category in words: an address with
    // category '1' is reported with the text of 'LABELS.SHIPPING'.
    const category = this.texts.translate(categoryOf(address).label);
    this.report('deleted', ActivityNames.patientAddressDeleteDesc, { ...people, category });
    this.list.remove(address.id);
  }

  /** Addresses can't be asked for by id, and a search finds ten. */
  private async fetchLatest(
    { id }: PatientAddressRecord,
    owner: Omit<AddressSearchParams, 'searchText'>,
  ): Promise<PatientAddressRecord | undefined> {
    // The present search comes first, as it found the address before; the empty text is the second
    // try. For 'Alder' that makes up to two requests, and for '' one, since the Set drops the
    // duplicate.
    for (const searchText of new Set([this.searchString(), ''])) {
      const rows = await this.failures.answerOf(this.addresses.search({ ...owner, searchText }));
      // A failed request ends the save without the message below: only searches that were answered
      // can show that the address is gone. An empty reply is still an array and lets the loop go
      // on.
      if (!rows) return undefined;
      const found = rows.find((row) => isSameId(row.id, id));
      if (found) return found;
    }
    this.failures.show('MESSAGES.ADDRESS_IS_GONE');
    return undefined;
  }

  /**
   * A row is drawn anew for another object, and loses what is being typed in it. Whoever saves that
   * hears of what others have changed.
   */
  private withBegun(fetched: readonly PatientAddressRecord[]): PatientAddressRecord[] {
    // A row counts as begun when it draws this very object and its text differs. These are the
    // objects that have to survive the reply.
    const begun = this.list
      .rows()
      .filter((shown) =>
        this.rows().some((row) => row.address() === shown && row.hasUnsavedInput()),
      );
    // With 2 and 1 shown, 2 begun and a reply of 1 alone, the equal copy of 1 gives way to the
    // object already shown, and 2 is added at the end. An address that changed elsewhere and isn't
    // being edited takes the fetched object.
    const rows = fetched.map((address) => {
      const shown = this.list.find(address.id);
      return shown && (begun.includes(shown) || isSameRecord(shown, address)) ? shown : address;
    });
    // A search may not find them, and somebody else may have removed them.
    return [...rows, ...begun.filter((shown) => !rows.includes(shown))];
  }

  /** Tells the user how it went. */
  private async change(request: Observable<AddressChangeReply>): Promise<boolean> {
    // True means that the server confirmed the change; no reply and any other status both give
    // false, and the callers then leave the list's address as it is. `Number` lets a status sent
    // as text count as well.
    const reply = await this.failures.answerOf(request);
    if (!reply) return false;
    const isDone = Number(reply.status) === AppConstants.apiStatusCode;
    if (!isDone) this.failures.show(reply.statusMessage);
    else if (reply.statusMessage)
      this.common.showMessage(reply.statusMessage, { isFailure: false });
    return isDone;
  }

  /** Read before a request: the page may show another patient when its reply comes. */
  private people() {
    return {
      userName: this.shared.userData()?.displayName,
      patientName: this.patientActivityDetails()?.displayName,
    };
  }

  private report(action: string, desConstant: string, data: object): void {
    const name = `${ActivityNames.patientAddress} ${action}`;
    // `action` comes after `data`, so a field of that name in `data` can't replace it.
    this.activity.trackActivity({
      type: name,
      name,
      des: { data: { ...data, action }, desConstant },
    });
  }
}
