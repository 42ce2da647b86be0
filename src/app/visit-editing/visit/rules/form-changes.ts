import { AppConstants } from '../../../core/constants/app-constants';
import {
  StaffStatus,
  VisitScheduleConstants,
  VisitType,
} from '../../../core/constants/visit-schedule-constants';
import { isSameRecord } from '../../../core/helpers/objects';
import type { Therapy, VisitUserRow } from '../../../schedule-center';
import { daysBetween, minutesOf, spanFrom } from '../../timing/span';
import { isEditSeriesMode, isSeriesCompleted } from './series';
import { staffStatusChange } from './statuses';
import {
  type Assignee,
  type Choice,
  type VisitContext,
  type VisitForm,
  areStaffIdsEqual,
  defaultDurationMin,
} from './visit-form';

// What a choice of people, place or therapy does to the rest of the form.

const noPlace = { visitationTypeLocation: null, visitChair: null };
const noPatient = {
  patientID: '',
  patientName: '',
  patientAddress: '',
  phoneNumber: '',
  countryIsoCode: '',
  visitAddress: '',
};

type Subcontract = Pick<VisitForm, 'subcontracted' | 'organization'>;

/** Own staff who take over from a partner's end the subcontract; nobody, or another partner, doesn't. */
function subcontractOf(
  assignees: readonly Assignee[],
  before: VisitForm,
  loaded: VisitForm | undefined,
): Subcontract {
  const { subcontracted, organization } = before;
  if (!subcontracted || !assignees.length) return { subcontracted, organization };
  const isPartner = ({ id, organization: own }: Assignee) => {
    const known = loaded?.assignees.find((one) => one.id === id);
    // A record that doesn't say whose they are leaves only the visit's own organisation to go by.
    return !!(own ?? known?.organization ?? (known && loaded?.organization));
  };
  if (before.assignees.some(isPartner) && !assignees.some(isPartner)) {
    return { subcontracted: false, organization: '' };
  }
  const [first] = assignees;
  const isSameFirst = first.id === before.assignees.at(0)?.id;
  const kept = isSameFirst && organization;
  return { subcontracted, organization: kept || first.organization || organization };
}

/** An empty list clears the assignment. */
export function visitAssignToStaff(
  form: VisitForm,
  assignees: readonly Assignee[],
  context: VisitContext,
): VisitForm {
  const loaded = context.stored?.form;
  // What only followed from an earlier choice of staff goes back with it.
  const followed = loaded && subcontractOf(form.assignees, loaded, loaded);
  const hasFollowed = !!followed && isSameRecord({ ...form, ...followed }, form);
  const before = hasFollowed ? loaded : form;
  const next = { ...form, assignees, ...subcontractOf(assignees, before, loaded) };
  const isOwnWork = [form, next].some((one) => !one.subcontracted && !one.organization);
  if (!assignees.length) {
    return isOwnWork ? staffStatusChange(next, StaffStatus.unassigned, context) : next;
  }
  if (!isOwnWork && form.staffPartnerVisitStatus !== StaffStatus.unassigned) return next;

  if (loaded && areStaffIdsEqual(next, loaded)) {
    // The same people again: their answers, and the patient's, still hold.
    const { staffPartnerVisitStatus, staffReasonForCancel } = loaded;
    const { patientVisitStatus, patientReasonForCancel } = loaded;
    return {
      ...next,
      ...{ staffPartnerVisitStatus, staffReasonForCancel },
      ...{ patientVisitStatus, patientReasonForCancel },
    };
  }
  return staffStatusChange(next, StaffStatus.notConfirmed, context);
}

export function subcontractChange(
  form: VisitForm,
  subcontracted: boolean,
  context: VisitContext,
): VisitForm {
  const [first] = form.assignees as readonly (Assignee | undefined)[];
  if (subcontracted) {
    const loaded = context.stored?.form;
    const stored = loaded?.assignees[0]?.id === first?.id ? loaded?.organization : '';
    return { ...form, subcontracted, organization: stored || first?.organization || '' };
  }
  const next = { ...form, subcontracted, organization: '' };
  if (!first) return staffStatusChange(next, StaffStatus.unassigned, context);
  return form.staffPartnerVisitStatus === StaffStatus.unassigned
    ? staffStatusChange(next, StaffStatus.notConfirmed, context)
    : next;
}

/** Whoever comes to a chair or a facility must not be sent to the patient's home. */
export function visitationTypeChange(form: VisitForm, visitationType: string): VisitForm {
  const { homeVisitType } = VisitScheduleConstants;
  const { patientAddress, visitAddress } = form;
  const isHomeAddress = form.visitationType === homeVisitType && visitAddress === patientAddress;
  const elsewhere = isHomeAddress ? '' : visitAddress;
  return {
    ...form,
    ...(visitationType !== VisitType.AIC && noPlace),
    visitationType,
    visitAddress: visitationType === homeVisitType ? patientAddress || visitAddress : elsewhere,
  };
}

export function resetVisitType(form: VisitForm): VisitForm {
  return { ...form, ...noPlace, visitationType: '', visitAddress: '' };
}

export function locationChange(form: VisitForm, location: Choice | null): VisitForm {
  return { ...form, visitationTypeLocation: location, visitChair: null };
}

/** Without a row the picker was cleared. */
export function patientData(
  form: VisitForm,
  picked: { row: VisitUserRow; label: string } | undefined,
  context: VisitContext,
  staysAssigned = false,
): VisitForm {
  const cleared = resetVisitType(withoutTherapy({ ...form, ...noPatient }, context));
  if (!picked) return { ...cleared, countryId: AppConstants.defaultCountryId };
  const { row, label } = picked;
  const viaCaregiver = !!row.caregiver_userid && !!row.caregiverMobile;
  const countryId =
    (viaCaregiver && row.caregiverCountryCode) || row.country_code || form.countryId;
  const next = {
    ...cleared,
    patientID: String(row.userid),
    patientName: label,
    patientAddress: row.shippingAddress ?? '',
    siteName: Number(row.site_id) || form.siteName,
    phoneNumber: (viaCaregiver ? row.caregiverMobile : row.mobile) ?? '',
    countryId,
    // The patient's flag would not fit a caregiver's foreign number.
    countryIsoCode: countryId === row.country_code ? (row.country_iso_code ?? '') : '',
  };
  const placed = row.shippingAddress
    ? visitationTypeChange(next, VisitScheduleConstants.homeVisitType)
    : next;
  // The staff are the former site's.
  const leavesSite = !!form.siteName && placed.siteName !== form.siteName && !staysAssigned;
  return leavesSite && form.assignees.length ? visitAssignToStaff(placed, [], context) : placed;
}

/** Only for the user's own choice of a site, not for the one that a patient brings. */
export function siteChange(
  form: VisitForm,
  siteName: number,
  user: { countryId: string; staysAssigned: boolean },
  context: VisitContext,
): VisitForm {
  const next = withoutTherapy(
    { ...form, ...noPatient, ...noPlace, siteName, countryId: user.countryId },
    context,
  );
  return user.staysAssigned ? next : visitAssignToStaff(next, [], context);
}

function withoutTherapy(form: VisitForm, context: VisitContext): VisitForm {
  return context.settings.enableTherapyFields ? therapyTypeChange(form, null, context) : form;
}

export function therapyTypeChange(
  form: VisitForm,
  therapyType: Choice | null,
  context: VisitContext,
): VisitForm {
  return therapyChange({ ...form, therapyType }, undefined, context);
}

/** The therapy and its duration, without moving the end. */
export function withTherapy(form: VisitForm, therapy: Therapy | undefined): VisitForm {
  const duration = Number(therapy?.duration) || 0;
  return {
    ...form,
    dosageAppointment: therapy ? { id: String(therapy.id), name: therapy.therapyName } : null,
    durationMin: duration || defaultDurationMin,
    hasTherapyDuration: duration > 0,
  };
}

export function therapyChange(
  form: VisitForm,
  therapy: Therapy | undefined,
  context: VisitContext,
): VisitForm {
  return setVisitDurationFromTherapy(withTherapy(form, therapy), form.dosageAppointment, context);
}

/**
 * What was saved keeps its length, unless another therapy brings one. A series that is over keeps it in
 * any case; in a running one, a new end leads to a split.
 */
function setVisitDurationFromTherapy(
  form: VisitForm,
  before: Choice | null,
  context: VisitContext,
): VisitForm {
  const { stored, now } = context;
  if (isEditSeriesMode(stored) && isSeriesCompleted(stored, now)) return form;
  const saved = stored?.form.dosageAppointment?.id;
  const chosen = form.dosageAppointment?.id;
  const isSaved = !!stored && chosen === saved;
  if (stored && (!chosen || (isSaved && (!before || before.id === saved)))) return form;
  const minutes = isSaved ? minutesOf(stored.form) : form.durationMin;
  const { revised } = form;
  return {
    ...form,
    ...spanFrom(form.startDate, form.startTime, minutes),
    revised: revised && {
      ...revised,
      ...spanFrom(revised.startDate, revised.startTime, minutes),
    },
  };
}

export function updateActualTime(
  form: VisitForm,
  controlName: 'actualTimeIn' | 'actualTimeOut',
  time: string,
  { stored, settings }: VisitContext,
): VisitForm {
  if (!form.actualDate || form[controlName] === time) return form;
  if (controlName === 'actualTimeIn' && settings.enableTherapyFields && form.hasTherapyDuration) {
    const { startDate, endDate, endTime } = spanFrom(form.actualDate, time, form.durationMin);
    const actualDays = daysBetween(startDate, endDate);
    return { ...form, actualTimeIn: time, actualTimeOut: endTime, actualDays };
  }
  const next = { ...form, [controlName]: time };
  const isNight = form.endDate > form.startDate || !!form.actualDays || !!stored?.form.actualDays;
  return { ...next, actualDays: isNight && next.actualTimeOut < next.actualTimeIn ? 1 : 0 };
}
