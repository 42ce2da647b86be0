/*
 * Builds the buttons of a worklist row from the actions that its tab offers. `showFormSwipeButton`
 * returns one button per action in the tab's order, and `isOffered` decides from the row and the
 * viewer whether it shows; a hidden button stays in the array with `show` false.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { Privileges } from '../../core/constants/privileges';
import {
  type RowActionButton,
  RowActionButtons,
} from '../../shared-ui/row-actions/row-action-buttons';
import type { FormWorklistRow } from './form-worklist-item';
import type { WorklistAsker } from './worklist-query';
import type { WorklistTab } from './worklist-tabs';

type Action = WorklistTab['buttons'][number];
type Viewer = Pick<WorklistAsker, 'userHasPermission'> & {
  user: { userId: number | string; group: string };
};

const { formArchivedStatus, formCompletedStatus } = AppConstants;

/** The tab's buttons as one row has them. The list also hides those whose privilege the user lacks. */
export function showFormSwipeButton(
  row: Partial<FormWorklistRow>,
  actions: readonly Action[],
  viewer: Viewer,
): RowActionButton[] {
  return actions.map((action) => ({
    ...RowActionButtons[action],
    permission: action === 'archive' || action === 'restore' ? Privileges.allowArchiveForms : '',
    show: isOffered(action, row, viewer),
  }));
}

function isOffered(action: Action, row: Partial<FormWorklistRow>, viewer: Viewer): boolean {
  const isPatient = Number(viewer.user.group) === AppConstants.patientGroupId;
  // Ids may be numbers or strings, so 5 and '5' have to match.
  const isUser = (id: unknown) => String(id) === String(viewer.user.userId);
  const allowsEdit = String(row.allow_edit) === AppConstants.allowEditValue;
  switch (action) {
    case 'restore':
      return !isPatient || String(row.admin_archived) === AppConstants.configFalse;
    case 'reminder':
      // Only the staff member who sent the form may remind, and not once it can be edited after
      // submission.
      return !isPatient && isUser(row.fromId) && !allowsEdit;
    case 'cancel':
      // Completed and archived forms hang on a privilege of their own alone; for the others the
      // viewer must be staff, the form not editable, and the general cancel privilege held.
      return row.formStatus === formCompletedStatus || row.formStatus === formArchivedStatus
        ? viewer.userHasPermission(Privileges.cancelCompletedArchivedForms)
        : !isPatient && !allowsEdit && viewer.userHasPermission(Privileges.cancelForms);
    case 'archive':
      // Recipients of a practitioner form cannot archive it themselves.
      return !(
        isUser(row.recipient_id) && Number(row.facing_new) === AppConstants.practitionerFacingValue
      );
    default:
      return true;
  }
}
