/*
 * Opens the selection dialogs of the visit form and writes the picked records back through the
 * store. The public methods do their work inside `choose`, which checks the right to edit before a
 * dialog opens. Each reads the form for the dialog's parameters, waits for the answer and then
 * changes the form, mostly through a rule function that also adjusts what depends on the field. A
 * dialog that ends without an answer leaves the form as it was.
 */
import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { ConfigKeys } from '../../../core/constants/config-keys';
import { VisitScheduleConstants } from '../../../core/constants/visit-schedule-constants';
import { escapeHtml } from '../../../core/helpers/escape-html';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { SharedService } from '../../../core/state/shared-service';
import { TenantSettings } from '../../../core/state/tenant-settings';
import { TimeZones } from '../../../core/server-config/time-zones';
import { CommonService } from '../../../core/ui/common-service';
import { Pickers, VisitScheduleService } from '../../../schedule-center';
import { StaffingView } from '../../availability/staffing-view';
import {
  locationChange,
  patientData,
  therapyChange,
  therapyTypeChange,
  visitAssignToStaff,
} from '../rules/form-changes';
import { staffingQuestion } from '../rules/staffing-question';
import { type Assignee, type Choice, type VisitForm, staffIdsOf } from '../rules/visit-form';
import {
  type PickedStaff,
  SearchStaffComponent,
  type StaffChoice,
} from '../staff-picker/search-staff-component';
import { ActionRunner } from './action-runner';
import { VisitStore } from './visit-store';

const { commonSearchParam } = VisitScheduleConstants;

/**
 * The pickers take a list, so a field without a choice becomes an empty one.
 */
const preselected = (choice: Choice | null) => (choice ? [{ id: choice.id }] : []);

/**
 * Ids become strings, as the form keeps them: `{ id: 12, locationName: 'North' }` with
 * `'locationName'` gives `{ id: '12', name: 'North' }`. Without an item the result is null, the
 * form's value for an empty choice.
 */
function choiceOf<Item extends { id: unknown }>(item: Item | undefined, name: keyof Item) {
  return item ? { id: String(item.id), name: String(item[name]) } : null;
}

/** The fields that are filled by picking a record in a modal. */
@Injectable()
export class VisitChoosers {
  private readonly common = inject(CommonService);
  private readonly pickers = inject(Pickers);
  private readonly runner = inject(ActionRunner);
  private readonly service = inject(VisitScheduleService);
  private readonly shared = inject(SharedService);
  private readonly staffing = inject(StaffingView);
  private readonly store = inject(VisitStore);
  private readonly tenant = inject(TenantSettings);
  /**
   * Kept as a function and called at each availability check, which so gets the zones known at
   * that moment.
   */
  private readonly timeZones = inject(TimeZones).timeZones;

  private readonly form = this.store.form;

  /**
   * One wrapper serves all the fields, so the limit to one at a time holds across different
   * dialogs too. The rights are read when a chooser is about to run, not when the service is
   * created.
   */
  private readonly choose = oneAtATime(async (chooser: () => Promise<void>) => {
    if (this.store.rights().canEditAllFields) await chooser();
    else this.runner.showPermissionDeniedMessage();
  });

  selectPatient(): void {
    void this.choose(async () => {
      const { patientID, siteNames } = this.form();
      const form = VisitScheduleConstants.createVisit;
      const choice = await this.pickers.patient({ patientID, siteId: siteNames.join(','), form });
      if (!choice) return;
      const { patientData: row, patientName: label } = choice;
      // An array in place of a single row counts as no patient, and `patientData` then gets
      // undefined.
      const picked = Array.isArray(row) ? undefined : { row, label };
      const staysAssigned = this.store.rights().isAssignedToDisabledByPermission;
      // Read again after the dialog, because the form may have changed while it was open.
      // `tellNewSite` then compares just what this pick has done.
      const before = this.form();
      this.store.change((form, context) => patientData(form, picked, context, staysAssigned));
      this.tellNewSite(before);
    });
  }

  /**
   * The missing right to assign is checked ahead of `choose`, so it gets its own message even
   * where the general right to edit is missing as well.
   */
  selectStaff(): void {
    if (this.store.rights().isAssignedToDisabledByPermission) {
      return this.runner.tell('ERROR_MESSAGES.VISIT_ASSIGN_PERMISSION_DENIED');
    }
    void this.choose(async () => {
      // A setting that is missing, zero or not a number leads to a limit of 1 and thus to single
      // selection; `'3'` allows three people.
      const limit = Number(this.tenant.getConfigValue(ConfigKeys.visitMaxStaffAssignedLimit)) || 1;
      const choice = await this.pickers.open<StaffChoice>(
        SearchStaffComponent,
        {
          staffIds: staffIdsOf(this.form()),
          param: { type: AppConstants.staffPartner, siteId: this.form().siteName },
          maxSelection: limit,
          singleSelect: limit === 1,
        },
        'TITLES.VIEW_STAFF_LIST',
      );
      // An answer with an empty list is still passed on as an empty assignment; only a missing
      // answer changes nothing.
      if (choice) this.assign(choice.staffData.map((picked) => this.assigneeOf(picked)));
    });
  }

  checkAvailability(): void {
    void this.choose(async () => {
      const choice = await this.staffing.open({
        ...staffingQuestion(this.form(), this.timeZones()),
        visitKey: this.store.stored()?.record.visitKey,
      });
      if (choice) this.assign([{ id: String(choice.staffId), name: choice.staffData.staffName }]);
    });
  }

  selectVisitTypeLocation(): void {
    void this.choose(async () => {
      const { siteNames, visitationTypeLocation } = this.form();
      const ownSites = (this.shared.userData()?.mySites ?? []).map(({ id }) => id);
      // The sites of the form go first. Without them the search covers the user's own sites, and
      // the list is empty while the user data is absent.
      const siteIds = siteNames.length ? siteNames : ownSites;
      const choice = await this.pickers.item({
        headerTitle: 'TITLES.SELECT_VISIT_TYPE_LOCATION',
        displayKey: 'locationName',
        loadDataFunction: this.service.searchVisitLocations,
        searchParams: { ...commonSearchParam, siteIds, status: 1 },
        selectedItems: preselected(visitationTypeLocation),
      });
      if (!choice) return;
      const location = choiceOf(choice.selectedItems?.[0], 'locationName');
      this.store.change((form) => locationChange(form, location));
      this.store.touch('visitationTypeLocation');
    });
  }

  selectVisitChair(): void {
    void this.choose(async () => {
      const { visitationTypeLocation, visitChair } = this.form();
      // Limits the chairs to the chosen location; the id is undefined while none is chosen.
      const visitLocationId = visitationTypeLocation?.id;
      const choice = await this.pickers.item({
        headerTitle: 'TITLES.SELECT_VISIT_CHAIR',
        displayKey: 'chairName',
        loadDataFunction: this.service.searchVisitChairs,
        searchParams: { ...commonSearchParam, visitLocationId, status: 1 },
        selectedItems: preselected(visitChair),
      });
      if (!choice) return;
      // An answer without a selected item sets null and so empties the field, unlike a dialog
      // closed without an answer, which has returned above.
      this.store.set({ visitChair: choiceOf(choice.selectedItems?.[0], 'chairName') });
      this.store.touch('visitChair');
    });
  }

  selectTherapyType(): void {
    void this.choose(async () => {
      const { siteName, therapyType } = this.form();
      // This object is nested under a key of the same name in the request, beside the common
      // parameters, not spread into them.
      const searchParams = { therapyTypeName: '%%', siteIds: siteName ? [siteName] : [] };
      const choice = await this.pickers.item({
        headerTitle: 'TITLES.SELECT_THERAPY_TYPE',
        displayKey: 'therapyTypeName',
        loadDataFunction: this.service.searchTherapyTypes,
        searchParams: { ...commonSearchParam, searchParams },
        selectedItems: preselected(therapyType),
      });
      if (!choice) return;
      const type = choiceOf(choice.selectedItems?.[0], 'therapyTypeName');
      this.store.change((form, context) => therapyTypeChange(form, type, context));
      this.store.touch('therapyType');
    });
  }

  selectDosageAppointment(): void {
    void this.choose(async () => {
      const { therapyType, dosageAppointment } = this.form();
      const choice = await this.pickers.item({
        headerTitle: 'TITLES.SELECT_THERAPY',
        displayKey: 'therapyName',
        loadDataFunction: this.service.searchTherapies,
        searchParams: {
          ...commonSearchParam,
          searchParams: { therapyName: '%%' },
          therapyTypeId: therapyType?.id,
          status: -1,
        },
        selectedItems: preselected(dosageAppointment),
      });
      if (!choice) return;
      // Passed on as the whole record, not cut down to id and name by `choiceOf`, since
      // `therapyChange` takes the item itself.
      const therapy = choice.selectedItems?.[0];
      this.store.change((form, context) => therapyChange(form, therapy, context));
      this.store.touch('dosageAppointment');
    });
  }

  /** A visit is planned at its patient's site, whichever was chosen before. */
  private tellNewSite(before: VisitForm): void {
    const { siteName, assignees } = this.form();
    // A first site is no move and stays silent. Going from site 3 to site 5 is told, from 3 to 3
    // is not.
    if (!before.siteName || siteName === before.siteName) return;
    // The ids are turned into numbers to match `siteName`. A site outside the user's own has no
    // name here, and the message gets an empty one.
    const site = this.shared.userData()?.mySites?.find(({ id }) => Number(id) === siteName)?.name;
    // True only if this change emptied the assignment; a visit that had nobody before gets the
    // plain message.
    const isUnstaffed = before.assignees.length > 0 && assignees.length === 0;
    const text = isUnstaffed
      ? 'MESSAGES.VISIT_AT_SITE_OF_PATIENT_UNSTAFFED'
      : 'MESSAGES.VISIT_AT_SITE_OF_PATIENT';
    this.common.showMessage(text, {
      isFailure: false,
      params: { site: escapeHtml(site ?? '') },
    });
  }

  /**
   * Picked staff and the answer of the availability check both end here, so one rule decides what
   * an assignment does to the form.
   */
  private assign(assignees: readonly Assignee[]): void {
    this.store.change((form, context) => visitAssignToStaff(form, assignees, context));
  }

  /**
   * A picked entry comes in two shapes. One with `userid` brings its own name and organization.
   * The other is looked up by id among the present assignees to keep their details, and gets an
   * empty name if it isn't there.
   */
  private assigneeOf(picked: PickedStaff): Assignee {
    if ('userid' in picked) {
      const { userid, displayname: name, organization } = picked;
      return { id: String(userid), name, organization };
    }
    const id = picked.userId;
    return this.form().assignees.find((one) => one.id === id) ?? { id, name: '' };
  }
}
