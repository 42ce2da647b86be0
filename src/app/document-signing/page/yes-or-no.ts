import type { CommonService } from '../../core/ui/common-service';

/** A question that only its two buttons answer; undefined when a call or a sign-out closes it. */
export function askYesOrNo(
  common: CommonService,
  header: string,
  message: string,
): Promise<boolean | undefined> {
  return common.showAlert<boolean | undefined>({
    header,
    message,
    backDrop: false,
    isChoice: true,
    buttons: [
      { text: 'BUTTONS.NO', confirm: false },
      { text: 'BUTTONS.YES', confirm: true },
    ],
  });
}
