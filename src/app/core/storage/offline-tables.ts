/** Kept in this order: the order of the columns in the database. */
export const offlineTables = {
  offline_forms: {
    id: 'INTEGER PRIMARY KEY',
    tenant_id: 'VARCHAR(16)',
    user_id: 'VARCHAR(16)',
    form_id: 'VARCHAR(16)',
    draft_id: 'VARCHAR(16) DEFAULT NULL',
    site_id: 'VARCHAR(16) DEFAULT NULL',
    draft_unique_id: 'VARCHAR(16) DEFAULT NULL',
    e_signature_logs: 'TEXT DEFAULT NULL',
    status: 'TEXT DEFAULT NULL',
    form_template_data: 'TEXT',
    form_data: 'TEXT DEFAULT NULL',
    data_synced: 'BOOLEAN DEFAULT 0',
    created_on: 'DATETIME DEFAULT CURRENT_TIMESTAMP',
    modified_on: 'DATETIME DEFAULT CURRENT_TIMESTAMP',
  },
  offline_user_data: {
    id: 'INTEGER PRIMARY KEY',
    tenant_id: 'VARCHAR(16)',
    username: 'TEXT',
    user_data: 'TEXT',
    created_on: 'DATETIME DEFAULT CURRENT_TIMESTAMP',
  },
  unsent_words: {
    id: 'INTEGER PRIMARY KEY',
    user_id: 'VARCHAR(16)',
    words: 'TEXT',
  },
} as const;

/**
 * The union of the table names, so a plan that names an unknown table does not compile.
 */
export type OfflineTable = keyof typeof offlineTables;

/** What makes the tables where they are missing. */
export const offlineSchema = [
  ...Object.entries(offlineTables).map(([table, columns]) => {
    // Gives pieces such as `id INTEGER PRIMARY KEY`, in the order in which the columns are written
    // above.
    const definitions = Object.entries(columns).map(([name, type]) => `${name} ${type}`);
    // A table that exists is left as it is, so a column added above reaches only databases in
    // which the table is still to be made.
    return `CREATE TABLE IF NOT EXISTS ${table} (${definitions.join(', ')})`;
  }),
  'CREATE INDEX IF NOT EXISTS idx_offline_forms_tenant_user ON offline_forms (user_id, tenant_id)',
];
