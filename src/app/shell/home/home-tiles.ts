/*
 * Builds the rows of tiles from a callback that tells which centers are switched on. The ids are
 * also the keys under which `tileNews` files its phrases, so a change to one needs the same change
 * in the other. The icons are bare file names, to which `HomePageModule` adds the folder when it
 * loads them ahead.
 */
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';

export interface HomeTile {
  id: string;
  /** Translation keys: what it leads to, and for tiles without numbers a few words about that. */
  label: string;
  about?: string;
  icon: string;
  /** Which of the brand's tile colours. */
  colour: 1 | 2 | 3 | 4;
  opens: RoutePaths;
}

/** One tile for each center that the organisation has switched on, row by row. */
export function homeTiles(has: (key: ConfigKeys) => boolean): HomeTile[][] {
  // A switched-off center leaves `false` in its place, which keeps the rows fixed: with messages
  // off, the form tile stays in the first row and does not draw one up from the second.
  const rows: (HomeTile | false)[][] = [
    [
      has(ConfigKeys.enableMsgCenter) && {
        id: 'message-center',
        label: 'MENU.MESSAGE_CENTER',
        icon: 'message-center.png',
        colour: 1,
        opens: RoutePaths.activeMessages,
      },
      has(ConfigKeys.enableFormCenter) && {
        id: 'form-center',
        label: 'MENU.FORM_CENTER',
        icon: 'form-center.png',
        colour: 2,
        opens: RoutePaths.formCenter,
      },
    ],
    [
      has(ConfigKeys.enableEduCenter)
        ? {
            id: 'edu-center',
            label: 'MENU.EDUCATION_CENTER',
            about: 'LABELS.ABOUT_EDUCATION',
            icon: 'book.png',
            colour: 3,
            opens: RoutePaths.educationCenterMaterial,
          }
        : {
            id: 'profile-center',
            label: 'LABELS.MY_PROFILE',
            about: 'LABELS.ABOUT_PROFILE',
            icon: 'myprofile.png',
            colour: 3,
            opens: RoutePaths.profileUser,
          },
      has(ConfigKeys.enableDocCenter) && {
        id: 'doc-center',
        label: 'MENU.DOCUMENT_CENTER',
        icon: 'document-center.png',
        colour: 4,
        opens: RoutePaths.documentCenter,
      },
    ],
    [
      has(ConfigKeys.enableScheduleCenter) && {
        id: 'schedule-center',
        label: 'MENU.SCHEDULE_CENTER',
        about: 'LABELS.ABOUT_SCHEDULE',
        icon: 'schedule-center.png',
        colour: 3,
        opens: RoutePaths.scheduleCenterVisits,
      },
    ],
  ];
  // Tiles go first and rows second, since a row is known to be empty only after its `false`
  // entries are gone. The second row keeps at least the profile tile.
  return rows.map((row) => row.filter((tile) => tile !== false)).filter(({ length }) => length > 0);
}
