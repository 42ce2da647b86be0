/*
 * Translates an address between the record that the server knows and the texts that a form edits,
 * and derives what is shown of it. `addressCategories` and `addressLines` are the tables behind
 * all of this. `toEdit` turns a record into form values and `withEdit` puts them back, turning the
 * category from number to `addressType` and back again. The functions return new values and leave
 * their arguments unchanged.
 */
import { AppConstants } from '../../core/constants/app-constants';
import type { FieldNames } from '../../core/ui/concurrent-changes';
import { Fact } from '../../shared-ui/fact-list/fact-list-component';

export interface PatientAddressRecord {
  id: number | string;
  /** The outside system's own word, which goes back to it unchanged. */
  type?: string | null;
  category?: number | string | null;
  line1?: string | null;
  line2?: string | null;
  city?: string | null;
  district?: string | null;
  state?: string | null;
  country?: string | null;
  zipCode?: string | null;
}

const { home, main, others, shipping } = AppConstants.addressType;
/**
 * Has a name of its own because it is both a choice in the list and the fallback of `categoryOf`.
 */
const otherAddress = { number: 4, addressType: others, label: 'LABELS.OTHERS', picture: 'Others' };

export const addressCategories = [
  { number: 2, addressType: home, label: 'MENU.HOME', picture: 'Home' },
  { number: 3, addressType: main, label: 'LABELS.MAIN', picture: 'Main' },
  otherAddress,
  { number: 1, addressType: shipping, label: 'LABELS.SHIPPING', picture: 'Shipping' },
];

/**
 * The order counts: `addressSummary` takes the first line with text, and the facts follow the same
 * order. `as const` keeps the names as literal types, from which `AddressEdit` gets its keys, so
 * each name must also be a field of the record.
 */
export const addressLines = [
  { name: 'line1', label: 'LABELS.ADDRESS' },
  { name: 'line2', label: 'LABELS.ADDRESS_2' },
  { name: 'city', label: 'LABELS.CITY' },
  { name: 'district', label: 'LABELS.DISTRICT' },
  { name: 'state', label: 'LABELS.STATE' },
  { name: 'country', label: 'LABELS.COUNTRY' },
  { name: 'zipCode', label: 'LABELS.ZIP' },
] as const;

/** What can be changed of an address; `category` is an `addressType`. */
export type AddressEdit = Record<'category' | (typeof addressLines)[number]['name'], string>;

/**
 * `Number` makes '1' and 1 the same category. Null becomes 0 and a missing one NaN; neither
 * matches, so both end as others, as 9 does.
 */
export function categoryOf({ category }: PatientAddressRecord) {
  return addressCategories.find(({ number }) => number === Number(category)) ?? otherAddress;
}

export function addressSummary(address: PatientAddressRecord): string {
  return addressLines.map(({ name }) => address[name]).find(Boolean) ?? '';
}

export function addressFacts(address: PatientAddressRecord, categoryName: string): Fact[] {
  return [
    { label: 'LABELS.ADDRESS_TYPE', value: categoryName },
    ...addressLines.map(({ name, label }) => ({ label, value: address[name] })),
  ];
}

export function toEdit(address: PatientAddressRecord): AddressEdit {
  // Null and missing lines become '', so that a form has a text for each field and two edits can
  // be compared.
  const lines = addressLines.map(({ name }) => [name, address[name] ?? '']);
  return { category: categoryOf(address).addressType, ...Object.fromEntries(lines) } as AddressEdit;
}

/**
 * Fields that can't be edited, such as `id` and `type`, come from `address`. The category returns
 * as the number in the table: '1' comes back as 1, and an unknown 9, which was edited as others,
 * as 4.
 */
export function withEdit(address: PatientAddressRecord, edit: AddressEdit): PatientAddressRecord {
  const category = addressCategories.find(({ addressType }) => addressType === edit.category);
  return { ...address, ...edit, category: category?.number };
}

/** What is told of an address that somebody else has changed too. */
export const addressNames: FieldNames<AddressEdit> = {
  labels: {
    category: 'LABELS.ADDRESS_TYPE',
    ...Object.fromEntries(addressLines.map(({ name, label }) => [name, label])),
  },
  // A category is shown by its label key instead of its `addressType`; the other fields are shown
  // as they were typed.
  shown: (edit, name) =>
    name === 'category'
      ? addressCategories.find(({ addressType }) => addressType === edit.category)?.label
      : edit[name],
};
