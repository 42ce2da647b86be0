import { AppConstants } from '../../core/constants/app-constants';
import { isConfigTrue } from '../../core/helpers/config-flag';
import { BroadcastRecipientRow, MaskedRecipientUser } from './bulk.records';

/** A line of the recipient list. Tags, roles and users have ids of their own, which may coincide. */
export interface Recipient {
  kind: 'tag' | 'role' | 'user';
  id: number | string;
  name: string;
  /** A user's role, under which the list shows them. */
  role?: string;
  checked: boolean;
}

export interface MaskedRecipientGroup {
  name: string;
  values: Recipient[];
  /** All of its users are ticked. */
  checked: boolean;
  /** At least one is. */
  partial: boolean;
}

export function keyOf({ kind, id }: Recipient): string {
  return `${kind}-${id}`;
}

export function fromTagOrRole(row: BroadcastRecipientRow): Recipient {
  const isRole = isConfigTrue(row.vorabel_role_id);
  return {
    kind: isRole ? 'role' : 'tag',
    id: row.id,
    name: row.tag_name ?? row.name ?? '',
    checked: false,
  };
}

export function fromUser({ userid, displayname, role }: MaskedRecipientUser): Recipient {
  return { kind: 'user', id: userid, name: displayname ?? '', role, checked: false };
}

/** Marks those of the list that are among `rows`. */
export function marked(
  list: readonly Recipient[],
  rows: readonly Recipient[],
  checked: boolean,
): Recipient[] {
  const keys = new Set(rows.map(keyOf));
  return list.map((row) => (keys.has(keyOf(row)) ? { ...row, checked } : row));
}

/** An organisation has either alternate contacts or caregivers: the other role is not offered. */
export function filterList(
  list: readonly Recipient[],
  search: string,
  hasAlternateContacts: boolean,
): Recipient[] {
  const isHidden = ({ kind, name }: Recipient) =>
    kind === 'role' &&
    (hasAlternateContacts
      ? name.toUpperCase() === AppConstants.userCaregiver.toUpperCase()
      : name === AppConstants.alternateContact);
  return list.filter(
    (row) => !isHidden(row) && row.name.toLowerCase().includes(search.toLowerCase()),
  );
}

/** In the order in which the roles first occur. */
export function groupByRole(users: readonly Recipient[]): MaskedRecipientGroup[] {
  return [...new Set(users.map(({ role }) => role))].map((role) => {
    const values = users.filter((user) => user.role === role);
    const count = values.filter(({ checked }) => checked).length;
    return { name: role ?? '', values, checked: count === values.length, partial: count > 0 };
  });
}
