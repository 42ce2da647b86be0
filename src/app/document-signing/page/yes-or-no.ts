import type { CommonService } from '../../core/ui/common-service';

/**
 * A question that only its two buttons answer.
 * @param noRole another one than "cancel" keeps a ring or a sign-out, which close it, from meaning no
 */
export function askYesOrNo(
  common: CommonService,
  header: string,
  message: string,
  noRole = 'cancel',
): Promise<boolean> {
  return common.showAlert<boolean>({
    header,
    message,
    backDrop: false,
    buttons: [
      { text: 'BUTTONS.NO', confirm: false, role: noRole },
      { text: 'BUTTONS.YES', confirm: true },
    ],
  });
}
