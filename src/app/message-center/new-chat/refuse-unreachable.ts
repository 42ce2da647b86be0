/*
 * Tells the user by a toast that the tapped person cannot be selected.
 */
import { CommonService } from '../../core/ui/common-service';

export function refuseUnreachable(common: CommonService): void {
  common.showToast({ message: 'ERROR_MESSAGES.USER_CANT_BE_SELECTED', color: 'dark' });
}
