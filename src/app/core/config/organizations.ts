export interface Organization {
  name: string;
  alias: string;
  /** Names the folder in src/theme and the class that the root element wears. */
  theme: string;
}

/** Organisations that can be chosen at sign-in, by alias. */
export const Organizations: { readonly config: Readonly<Record<string, Organization>> } = {
  config: {
    vorabel: { name: 'Vorabel', alias: 'vorabel', theme: 'vorabel' },
    kestova: { name: 'Kestova', alias: 'kestova', theme: 'kestova' },
    default: { name: 'Vorabel', alias: 'default', theme: 'vorabel' },
  },
};
