import { type VisitForm, staffIdsOf } from './visit-form';

type FieldName = keyof VisitForm;

/** What a choice brings along, at once or when its record has loaded. */
const companions: Partial<Record<FieldName, readonly FieldName[]>> = {
  patientID: ['patientName', 'patientAddress'],
  dosageAppointment: ['durationMin', 'hasTherapyDuration'],
};

/** Neither these nor the sites of the patient search are anything that the user has put in. */
const ownFields = new Set<string>(['siteNames', ...Object.values(companions).flat()]);

function inputOf(form: VisitForm, name: FieldName): unknown {
  switch (name) {
    case 'assignees':
      return staffIdsOf(form).sort();
    case 'visitationTypeLocation':
    case 'visitChair':
    case 'therapyType':
    case 'dosageAppointment':
      return form[name]?.id;
    case 'repeat':
      return { ...form.repeat, weekdays: [...form.repeat.weekdays].sort() };
    case 'multipleDates':
      return form.showMultipleDatesSelection && form.multipleDates;
    default:
      return form[name];
  }
}

/** The fields in which the form differs from the untouched one. */
export function userChanges(form: VisitForm, untouched: VisitForm): Partial<VisitForm> {
  const changed = (Object.keys(form) as FieldName[]).filter((name) => {
    const [now, before] = [form, untouched].map((each) => JSON.stringify(inputOf(each, name)));
    return !ownFields.has(name) && now !== before;
  });
  const names = changed.flatMap((name) => [name, ...(companions[name] ?? [])]);
  return Object.fromEntries(names.map((name) => [name, form[name]]));
}
