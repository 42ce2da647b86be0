import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { VisitScheduleConstants, VisitType } from '../../core/constants/visit-schedule-constants';
import { splitList } from '../../core/helpers/lists';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TenantSettings } from '../../core/state/tenant-settings';
import { PersistentService } from '../../core/storage/persistent-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AdvancedSelect } from '../../shared-ui/advanced-select/advanced-select';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { injectClose } from '../inject-close';
import { Pickers } from '../pickers/pickers';
import { VisitScheduleService } from '../visit-schedule-service';
import { Options, VisitFilterRecord, readFilter, selectedOf, storeKey } from './visit-filter';

const { commonSearchParam } = VisitScheduleConstants;
const several = { buttons: { selectAll: true, clearAll: true, done: true } };
const one = { singleSelect: true, hideCheckbox: true };
/** Past visits may lie at a location or chair that is no longer in use. */
const anyStatus = -1;

/** Narrows the visit calendar. Only "Done" stores and returns anything. */
@Component({
  selector: 'app-visit-filter',
  imports: [FieldComponent, HeaderPlainComponent, IonContent, TranslatePipe],
  templateUrl: './visit-filter-component.html',
  styleUrl: './visit-filter-component.scss',
})
export class VisitFilterComponent implements OnInit {
  readonly calendarType = input<string>();
  /** The opener's values, which count while nothing is stored for the calendar type. */
  readonly current = input<VisitFilterRecord>();
  readonly disableClinicianSelect = input(false);

  private readonly advancedSelect = inject(AdvancedSelect);
  private readonly failures = inject(Failures);
  private readonly persistent = inject(PersistentService);
  private readonly pickers = inject(Pickers);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly visitScheduleService = inject(VisitScheduleService);

  protected readonly close = injectClose<VisitFilterRecord>();
  protected readonly filter = signal(readFilter(null));
  protected readonly shown = computed(() => {
    const filter = this.filter();
    const names = (options: Options) =>
      selectedOf(options)
        .map(({ name }) => this.texts.translate(name))
        .join(' , ');
    const type = names(filter.types);
    return {
      site: names(filter.mySites),
      type,
      scheduleStatus: names(filter.schedules),
      hasLocation: type === '' || type === VisitType.aicText,
      location: filter.visitTypeLocation[0]?.locationName ?? '',
      chairs: filter.visitChair.map(({ chairName }) => chairName).join(', '),
    };
  });

  protected readonly open = oneAtATime((choose: () => Promise<void>) => choose.call(this));

  ngOnInit(): void {
    this.filter.set(readFilter(this.stored() ?? this.current() ?? null, this.settings.getSites()));
    if (this.filter().types.length === 0) void this.loadTypes();
  }

  protected change(change: Partial<VisitFilterRecord>): void {
    this.filter.update((filter) => ({ ...filter, ...change }));
  }

  protected async selectSite(): Promise<void> {
    const mySites = await this.choose(this.filter().mySites, 'TITLES.SITES', several);
    if (mySites) this.change({ mySites, clinicianId: '', clinicianName: '' });
    this.change({ visitTypeLocation: [], visitChair: [] });
  }

  protected async selectStaffClinician(): Promise<void> {
    const { mySites, clinicianId } = this.filter();
    const choice = await this.pickers.staffOrPartner({
      clinicianIds: splitList(clinicianId),
      singleSelect: false,
      siteId: mySites.length > 0 ? selectedOf(mySites).map(({ id }) => id) : '',
    });
    if (!choice) return;
    this.change({
      clinicianId: choice.clinicianIds.join(', '),
      clinicianName: choice.clinicianNames.join(', '),
    });
  }

  protected async selectType(): Promise<void> {
    const types = await this.choose(this.filter().types, 'TITLES.TYPE', one);
    if (types) this.change({ types });
  }

  protected async selectScheduleStatus(): Promise<void> {
    const schedules = await this.choose(this.filter().schedules, 'TITLES.SCHEDULE_STATUS', several);
    if (schedules) this.change({ schedules });
  }

  protected async selectPatient(): Promise<void> {
    const choice = await this.pickers.patient({ patientID: this.filter().patientID });
    const { patientID, patientName } = choice ?? readFilter(this.stored());
    const isWhole = !!patientID && !!patientName;
    this.change(isWhole ? { patientID, patientName } : { patientID: '', patientName: '' });
  }

  protected async selectVisitTypeLocation(): Promise<void> {
    const { mySites, visitTypeLocation } = this.filter();
    const sites = selectedOf(mySites).length > 0 ? selectedOf(mySites) : mySites;
    const choice = await this.pickers.item({
      displayKey: 'locationName',
      headerTitle: 'TITLES.SELECT_VISIT_TYPE_LOCATION',
      loadDataFunction: this.visitScheduleService.searchVisitLocations,
      searchParams: { ...commonSearchParam, siteIds: sites.map(({ id }) => id), status: anyStatus },
      selectedItems: visitTypeLocation,
    });
    this.change({ visitTypeLocation: choice?.selectedItems ?? [], visitChair: [] });
  }

  protected async selectVisitChair(): Promise<void> {
    const { visitTypeLocation, visitChair } = this.filter();
    const visitLocationId = visitTypeLocation[0].id;
    const choice = await this.pickers.item({
      displayKey: 'chairName',
      headerTitle: 'TITLES.SELECT_VISIT_CHAIR',
      loadDataFunction: this.visitScheduleService.searchVisitChairs,
      searchParams: { ...commonSearchParam, visitLocationId, status: anyStatus },
      selectedItems: visitChair,
      singleSelect: false,
    });
    this.change({ visitChair: choice?.selectedItems ?? [] });
  }

  protected reset(): void {
    const cleared = (options: Options) => options.map((option) => ({ ...option, selected: false }));
    const { mySites, types } = this.filter();
    this.filter.set(readFilter({ mySites: cleared(mySites), types: cleared(types) }));
    void this.loadTypes();
  }

  protected submit(): void {
    this.persistent.setPersistentData(storeKey(this.calendarType()), this.filter());
    this.close(this.filter());
  }

  private stored(): VisitFilterRecord | null {
    return this.persistent.getPersistentData(storeKey(this.calendarType()));
  }

  private async loadTypes(): Promise<void> {
    const types = (await this.failures.answerOf(this.visitScheduleService.getLocationTypes()))
      ?.data;
    if (Array.isArray(types)) this.change({ types });
  }

  /** The chooser marks the records that it is given, so it gets copies. */
  private choose(options: Options, title: string, mode: typeof several | typeof one) {
    return this.advancedSelect.choose({
      options: options.map((option) => ({ ...option, name: this.texts.translate(option.name) })),
      headerTitle: this.texts.translate(title),
      showSearch: true,
      ...mode,
    });
  }
}
