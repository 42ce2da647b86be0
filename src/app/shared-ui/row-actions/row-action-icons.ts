/** Drawn as plain paths: a long list has thousands of them, and an icon element each is slow. */
export const rowActionIcons: Readonly<Record<string, string>> = {
  refresh: 'M20 11a8 8 0 1 0-.9 5M20 4.5V11h-6.5',
  time: 'M12 3a9 9 0 1 0 .01 0M12 7.5V12l3 2.5',
  'close-circle': 'M12 3a9 9 0 1 0 .01 0M9 9l6 6M15 9l-6 6',
  trash: 'M4 7h16M9 7V4h6v3M6.5 7l1 13h9l1-13M10.5 11v5.5M13.5 11v5.5',
  ban: 'M12 3a9 9 0 1 0 .01 0M5.7 5.7l12.6 12.6',
  add: 'M12 5v14M5 12h14',
  checkmark: 'M5 12.5l4.5 4.5L19 7.5',
};
