/*
 * Presents an action sheet with three levels and returns the one that was tapped, as the priority
 * of a new message or as a flag to store. Both choosers share one presenter, which lets a single
 * sheet be open at a time. A chosen flag goes on to the server, and the caller gets it back only
 * if the reply's status is 1. The user is told of success or refusal here, but not of a request
 * that failed.
 */
import { Service, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { firstValueFrom } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { Attempts } from '../../core/ui/attempts';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';

export interface FlagRequest {
  /** A row of the inbox, or a message together with its room's id. */
  message: { chatroomId?: Id; id?: Id; chatroomFlag?: Id; msg_flag?: Id };
  flagApiType: 'thread' | 'msg';
}

/**
 * The text is a translation key; the level travels in the button's `data` and comes back on
 * dismissal.
 */
type Choice<Level> = readonly [text: string, level: Level];

const { flagTypes } = AppConstants;

/**
 * Looked up by `flagApiType`, so a further value of that type needs its own three texts here.
 */
const outcomes = {
  thread: {
    flagged: 'SUCCESS_MESSAGES.SUCCESSFULLY_FLAGGED_CHATROOM',
    cleared: 'SUCCESS_MESSAGES.SUCCESSFULLY_FLAG_CLEARED_CHATROOM',
    failed: 'ERROR_MESSAGES.FAILED_FLAGGED_CHATROOM',
  },
  msg: {
    flagged: 'SUCCESS_MESSAGES.SUCCESSFULLY_FLAGGED_MESSAGE',
    cleared: 'SUCCESS_MESSAGES.SUCCESSFULLY_FLAG_CLEARED_MESSAGE',
    failed: 'ERROR_MESSAGES.FAILED_FLAGGED_MESSAGE',
  },
};

/** Asks for one of three levels: the flag of a thread or message, or the priority of a new message. */
@Service()
export class FlagSheet {
  private readonly attempts = inject(Attempts);
  private readonly common = inject(CommonService);
  private readonly http = inject(HttpService);
  private readonly sheets = inject(ActionSheetController);
  private readonly texts = inject(TextService);

  private isOpen = false;

  /** @param normal the text of the middle level, which a chat room calls by another name */
  choosePriority(normal = 'OPTIONS.MEDIUM'): Promise<MessagePriority | undefined> {
    return this.presentActionSheet('TITLES.CHOOSE_PRIORITY', [
      ['OPTIONS.HIGH', MessagePriority.HIGH],
      [normal, MessagePriority.NORMAL],
      ['OPTIONS.LOW', MessagePriority.LOW],
    ]);
  }

  /** The new flag once the server has it; nothing when none was chosen or stored. */
  async chooseFlag(request: FlagRequest): Promise<number | undefined> {
    const { message, flagApiType } = request;
    // A missing flag becomes NaN, which is as falsy as 0, so clearing is not offered; '2' becomes
    // 2 and adds the fourth button.
    const isFlagged = Number(flagApiType === 'thread' ? message.chatroomFlag : message.msg_flag);
    const flagType = await this.presentActionSheet<number>('TITLES.CHOOSE_FLAG', [
      ['OPTIONS.HIGH', flagTypes.high],
      ['OPTIONS.MEDIUM', flagTypes.medium],
      ['OPTIONS.LOW', flagTypes.low],
      ...(isFlagged ? [['OPTIONS.CLEAR_FLAG', flagTypes.noFlag] as const] : []),
    ]);
    // Compared with `undefined` and not tested for truth, because clearing sends the level 0,
    // which is a choice like the others.
    const isStored = flagType !== undefined && (await this.doFlag({ ...request, flagType }));
    return isStored ? flagType : undefined;
  }

  async doFlag(request: FlagRequest & { flagType: number }): Promise<boolean> {
    const { message, flagApiType, flagType } = request;
    // Taken before the request, so that the message belongs to the attempt that sent the flag and
    // not to whichever is current when the reply comes.
    const attempt = this.attempts.current();
    // A failed request turns into `undefined`, while an empty reply stays `null`. Keep the two
    // apart: `null` has no status and ends in the failure message below, `undefined` ends without
    // one.
    const reply = await firstValueFrom(
      this.http.doPost<{ status?: Id } | null>({
        endpoint: ApiEndpoints.flagMessage,
        payload: {
          type: flagApiType,
          chatroom_id: message.chatroomId,
          flag_type_id: flagType,
          ...(flagApiType === 'msg' && { msg_id: message.id }),
        },
      }),
    ).catch(() => undefined);
    if (reply === undefined) return false; // The interceptor has told the user.
    const isStored = Number(reply?.status) === 1;
    const { flagged, cleared, failed } = outcomes[flagApiType];
    const success = flagType === flagTypes.noFlag ? cleared : flagged;
    this.common.showMessage(isStored ? success : failed, { attempt });
    return isStored;
  }

  private async presentActionSheet<Level>(
    header: string,
    choices: readonly Choice<Level>[],
  ): Promise<Level | undefined> {
    // Nothing is awaited between this check and the next line, so two taps in a row cannot both
    // pass.
    if (this.isOpen) return undefined;
    this.isOpen = true;
    try {
      const text = (key: string) => this.texts.translate(key);
      const sheet = await this.sheets.create({
        mode: 'ios',
        header: text(header),
        buttons: [
          ...choices.map(([key, level]) => ({ text: text(key), data: { level } })),
          { text: text('BUTTONS.CANCEL'), role: 'cancel' },
        ],
      });
      // While it slides away, the message that it is about can be sent already.
      const chosen = sheet.onWillDismiss<{ level?: Level }>();
      await sheet.present();
      // A dismissal without a level, such as by the cancel button, which has no `data`, yields
      // `undefined`.
      return (await chosen).data?.level;
    } finally {
      // Also reached when creating or presenting the sheet throws; otherwise no sheet could be
      // opened again.
      this.isOpen = false;
    }
  }
}
