import type { OfflineDatabase } from './offline-database';

/** A form that can be filled without a network. */
export interface OfflineFormRecord {
  id: number;
  tenantId: string;
  formId: string;
  draftId: string | null;
  draftuniqueID: string | null;
  /** The form with its patient's details, as JSON. */
  data: string | null;
  /** The answers, as JSON; null until there are some. */
  formData: string | null;
  /** The server has the answers. */
  sync: boolean;
  /** UTC, as "YYYY-MM-DD HH:mm:ss". */
  modifiedOn: string;
  eSignatureLogs: string | null;
  status: string | null;
}

export interface OfflineUserRecord {
  id: number;
  tenantId: string;
  username: string;
  /** The answer to the last sign-in, as JSON; null when it cannot be read. */
  userData: string | null;
}

export interface FormRow {
  id: number;
  tenant_id: string;
  form_id: string;
  draft_id: string | null;
  draft_unique_id: string | null;
  e_signature_logs: string | null;
  status: string | null;
  form_template_data: string | null;
  form_data: string | null;
  data_synced: number;
  modified_on: string;
}

export interface UserRow {
  id: number;
  tenant_id: string;
  username: string;
  user_data: string | null;
}

export async function readForm(
  row: FormRow,
  { decrypt }: OfflineDatabase,
): Promise<OfflineFormRecord> {
  return {
    id: row.id,
    tenantId: row.tenant_id,
    formId: row.form_id,
    draftId: row.draft_id,
    draftuniqueID: row.draft_unique_id,
    data: await decrypt(row.form_template_data),
    formData: await decrypt(row.form_data),
    sync: Number(row.data_synced) === 1,
    modifiedOn: row.modified_on,
    eSignatureLogs: row.e_signature_logs,
    status: row.status,
  };
}

export async function readUser(
  row: UserRow,
  { decrypt }: OfflineDatabase,
): Promise<OfflineUserRecord> {
  return {
    id: row.id,
    tenantId: row.tenant_id,
    username: row.username,
    userData: await decrypt(row.user_data),
  };
}
