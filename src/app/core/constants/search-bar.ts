/** What a search bar reports. @public */
export const SearchBarAction = { search: 'search', reset: 'reset' } as const;
export type SearchBarAction = (typeof SearchBarAction)[keyof typeof SearchBarAction];

/** Filing-center folder direction. */
export const FilingCenterFolderType = { INCOMING: 'INCOMING', OUTGOING: 'OUTGOING' } as const;
export type FilingCenterFolderType =
  (typeof FilingCenterFolderType)[keyof typeof FilingCenterFolderType];
