/*
 * Puts a form into the store and adds later what the record lacks. A new visit is ready at once,
 * from the slot and the user's own data; a stored one is ready when its record has come and take
 * has made a form of it. Names and the partner's organisation follow after that, laid over
 * whatever the form holds by then. startEditing sets opened, without which loading and take do
 * nothing; its absence marks a new visit.
 */
import { Injectable, inject, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { AppConstants } from '../../../core/constants/app-constants';
import { wallOf } from '../../../core/helpers/day-and-time';
import { wallTimeToInstant } from '../../../core/helpers/wall-time';
import { SharedService } from '../../../core/state/shared-service';
import { TimeZones } from '../../../core/server-config/time-zones';
import {
  type VisitEditState,
  type VisitRecord,
  VisitScheduleService,
  type VisitTypeRow,
  siteZone,
} from '../../../schedule-center';
import { storedSiteIds, toSiteIds } from '../../../shared-ui/sites/site-choice';
import { type Moment, momentAt } from '../../timing/span';
import { visitAssignToStaff, withTherapy } from '../rules/form-changes';
import { firstStart } from '../rules/first-start';
import { recordToForm } from '../rules/record-to-form';
import { type VisitForm, newVisitForm, staffIdsOf } from '../rules/visit-form';
import { injectStaffAccess } from '../staff-picker/staff-access';
import { answerOrNothing } from '../../answer-or-nothing';
import { VisitAttachments } from './visit-attachments';
import { VisitStore } from './visit-store';

/** Fills the page: with the defaults of a new visit, or from the server. */
@Injectable()
export class VisitLoader {
  private readonly attachments = inject(VisitAttachments);
  private readonly service = inject(VisitScheduleService);
  private readonly shared = inject(SharedService);
  private readonly staffAccess = injectStaffAccess();
  private readonly store = inject(VisitStore);
  private readonly zones = inject(TimeZones);

  private readonly types = signal<readonly VisitTypeRow[]>([]);
  private readonly state = signal<'loading' | 'ready' | 'failed'>('loading');
  private opened?: VisitEditState;
  /**
   * Remembered so that getVisitDetails() without an argument asks for the same visit again, for
   * example after a failure.
   */
  private visitKey = '';

  readonly visitTypes = this.types.asReadonly();
  /** A form that isn't ready is not shown: saving it would overwrite the visit. */
  readonly status = this.state.asReadonly();

  startNew(slot: Partial<Moment> | undefined): void {
    const user = this.shared.userData();
    const timeZone = siteZone(user);
    const start = firstStart(slot, momentAt(Date.now(), timeZone));
    const ownSites = toSiteIds((user?.mySites ?? []).map(({ id }) => id));
    // Without a time in the slot this is NaN, which equals no instant, not even itself.
    this.store.tappedAt = slot?.time
      ? wallTimeToInstant(wallOf(start.date, start.time), timeZone)
      : NaN;
    // A stored choice of sites wins even if it is empty, since ?? falls back for null and
    // undefined only. One site is preset when there is nothing to choose: own sites [7] give 7,
    // while [7, 9] or none give 0.
    this.store.start(
      newVisitForm(start, {
        timeZone,
        countryId: this.ownCountryId(),
        siteNames: storedSiteIds() ?? ownSites,
        siteName: ownSites.length === 1 ? ownSites[0] : 0,
      }),
    );
    // Has to follow store.start, as it reads the new form and the rights from the store.
    this.applyAssignedToPermissionRules();
    this.state.set('ready');
    void this.loadLists();
  }

  startEditing(visitKey: string, opened: VisitEditState): void {
    // Has to come before getVisitDetails, which returns at once while this is unset and would
    // leave the status at 'loading'.
    this.opened = opened;
    this.state.set('loading');
    void this.getVisitDetails(visitKey);
    void this.loadLists();
  }

  /** Who schedules only for themselves is the assignee of a new visit. */
  applyAssignedToPermissionRules(): void {
    const user = this.shared.userData();
    if (this.opened || !user || !this.store.rights().isAssignedToDisabledByPermission) return;
    const self = {
      id: String(user.userId),
      name: user.displayName,
      organization: String(user['companyNursingAgency'] ?? ''),
    };
    // The ids are compared as one string: '34' matches user 34, while '34,38' or an empty list
    // doesn't and goes on to the assignment.
    if (staffIdsOf(this.store.form()).join() === self.id) return;
    this.store.fill((form, context) => visitAssignToStaff(form, [self], context));
  }

  ownCountryId(): string {
    return String(this.shared.userData()?.['countryCode'] || AppConstants.defaultCountryId);
  }

  async getVisitDetails(visitKey = this.visitKey): Promise<void> {
    if (!this.opened) return;
    this.visitKey = visitKey;
    const answer = await answerOrNothing(this.service.getVisits({}, visitKey));
    const record = answer?.data;
    // No answer, an answer without data and a record with an error all end here. The store isn't
    // touched, so an earlier form stays as it was.
    if (!record || record.error) return this.state.set('failed');
    this.take({ ...record, visitKey });
  }

  /** Fills the form, but for what the user has put in. */
  take(record: VisitRecord): void {
    if (!this.opened) return;
    const { data: opened, editType } = this.opened;
    const form = recordToForm(record, opened, editType);
    // The same form goes in twice: as the one to edit and as the stored one that later changes are
    // compared with. VisitRefresh calls take too, with a newer record, so the store may already
    // hold a form in use.
    this.store.start(form, { record, form, editType, opened });
    this.attachments.setStored(record.attachment ?? []);
    this.state.set('ready');
    this.loadNames(form);
    void this.getStaffList(form);
  }

  private async loadLists(): Promise<void> {
    void answerOrNothing(this.zones.getAllTimeZones());
    const types = (await answerOrNothing(this.service.getLocationTypes()))?.data;
    if (Array.isArray(types)) this.types.set(types);
  }

  private loadNames(form: VisitForm): void {
    const { service } = this;
    this.lookUp(form, 'visitationTypeLocation', (id) => service.getVisitTypeLocation(id), {
      name: (found) => found.locationName,
    });
    this.lookUp(form, 'visitChair', (id) => service.getVisitChair(id), {
      name: (found) => found.chairName,
    });
    if (!this.store.settings().enableTherapyFields) return;
    this.lookUp(form, 'therapyType', (id) => service.getTherapyTypeById(id), {
      name: (found) => found.therapyTypeName,
    });
    this.lookUp(form, 'dosageAppointment', (id) => service.getTherapyById(id), {
      name: (found) => found.therapyName,
      apply: withTherapy,
    });
  }

  /**
   * Gets the name for an id of the loaded form. A field without an id costs no request, and a
   * failed request leaves the form as it is.
   */
  private lookUp<Found>(
    loaded: VisitForm,
    field: 'visitationTypeLocation' | 'visitChair' | 'therapyType' | 'dosageAppointment',
    request: (id: string) => Observable<Found>,
    use: { name: (found: Found) => string; apply?: (form: VisitForm, found: Found) => VisitForm },
  ): void {
    const id = loaded[field]?.id;
    if (!id) return;
    void answerOrNothing(request(id)).then((found) => {
      // The user may have picked another one meanwhile.
      if (!found || this.store.form()[field]?.id !== id) return;
      // apply works on the whole form first and the field is written last, so this id and name
      // replace whatever apply has put there.
      this.store.change((form) => ({
        ...(use.apply?.(form, found) ?? form),
        [field]: { id, name: use.name(found) },
      }));
    });
  }

  /** The record doesn't say which organisation a partner works for. */
  private async getStaffList({ assignees, siteName }: VisitForm): Promise<void> {
    const access = this.staffAccess();
    if (!assignees.length || !siteName || !access.seesRows) return;
    // Only the first assignee is looked up; the others keep the organisation they have.
    const { id } = assignees[0];
    const query = { id, type: AppConstants.staffPartner, ...access.query };
    const rows = (await answerOrNothing(this.service.getUserList(query)))?.data?.response;
    const organization = rows?.find(({ userid }) => Number(userid) === Number(id))?.organization;
    if (!organization) return;
    // Matched by id against the form as it is now: if the user has chosen somebody else meanwhile,
    // no assignee changes.
    this.store.change((form) => ({
      ...form,
      assignees: form.assignees.map((one) => (one.id === id ? { ...one, organization } : one)),
    }));
  }
}
