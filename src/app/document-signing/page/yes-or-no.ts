import type { CommonService } from '../../core/ui/common-service';

/** A question that only its two buttons answer. */
export function askYesOrNo(
  common: CommonService,
  header: string,
  message: string,
): Promise<boolean> {
  return common.showAlert<boolean>({
    header,
    message,
    backDrop: false,
    buttons: [
      { text: 'BUTTONS.NO', confirm: false },
      { text: 'BUTTONS.YES', confirm: true },
    ],
  });
}
