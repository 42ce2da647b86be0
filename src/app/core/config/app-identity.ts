/** The brand that this build wears. */
export const AppIdentity = {
  name: 'Vorabel',
  headerTitle: { type: 'text' as 'text' | 'image', value: 'Vorabel' },
  alias: 'vorabel',
  theme: 'vorabel',
  bundleIdentifier: 'health.vorabel.app',
  statusBarColor: '#1c6272',
  details: { contact: { display: '', number: '' } },
} as const;
