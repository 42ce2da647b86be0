/** The choosers lie on top of each other, so each is closed by its id. */
export const chooserIds = {
  people: 'choose-recipient',
  filingCenter: 'filing-center',
  files: 'existing-file-list',
} as const;
