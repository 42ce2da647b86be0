import type { Missing, RequiredField } from './required-fields';

type Control = () => { focusBoundControl(): void };

/** How the form calls these, where it doesn't use the field's own name. */
const formNames: Partial<Record<RequiredField, string>> = {
  contact: 'mobile',
  mrnForPatients: 'mrnForPatient',
  passwordRule: 'password',
  userId: 'userName',
};

/** These are no inputs of the form, which therefore can't lead to them. */
const choosers: Partial<Record<RequiredField, string>> = {
  siteId: 'form #site-dropdown',
  role: 'app-role-field select',
  delegatedRole: 'app-role-field select',
};

/** Leads to the field that has just been told missing. It may be far above the button. */
export function focusMissing(form: object, field: keyof Missing, document: Document): void {
  const selector = choosers[field];
  if (selector) {
    // A page that was left may have the same field.
    const found = [...document.querySelectorAll<HTMLElement>(selector)];
    found.find((one) => one.checkVisibility())?.focus();
    return;
  }
  const controls = form as Partial<Record<string, Control>>;
  controls[formNames[field] ?? field]?.().focusBoundControl();
}
