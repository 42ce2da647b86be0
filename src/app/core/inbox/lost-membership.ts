import { Service, inject } from '@angular/core';
import { RoutePaths } from '../constants/route-paths';
import { DeviceClipboard } from '../device/device-clipboard';
import { FileActions } from '../files/file-actions';
import { escapeHtml } from '../helpers/escape-html';
import { oneAtATime } from '../helpers/one-at-a-time';
import { SharedService } from '../state/shared-service';
import { CommonService } from '../ui/common-service';
import { Questions } from '../ui/questions';
import { TextService } from '../ui/text-service';

/** What somebody has written for a chat that has not got there. */
export interface UnsentContent {
  /** Plain text. */
  text: string;
  /** Those of a message that waits may have to be read from the device's store. */
  files: Promise<readonly File[]>;
}

export interface UnsentHolder {
  unsentIn(roomId: number): UnsentContent[];
  forget(roomId: number): void;
}

/** For the moment when somebody is taken out of the chat that is open on their screen. */
@Service()
export class LostMembership {
  private readonly clipboard = inject(DeviceClipboard);
  private readonly common = inject(CommonService);
  private readonly files = inject(FileActions);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** Whoever holds what was written for chats adds itself here. */
  readonly holders = new Set<UnsentHolder>();

  /**
   * What was written for the chat can no longer be sent, nor reached once the chat is closed. So it
   * is offered here for the last time. Several events tell of one removal.
   */
  readonly notPartOfChatRedirect = oneAtATime(async (roomId: number) => {
    this.common.dismissPopover();
    const holders = [...this.holders];
    const unsent = () => holders.flatMap((one) => one.unsentIn(roomId));
    const shown = unsent();
    let isTaken: Promise<boolean> | undefined;
    const take = () => {
      // The box may have been there a moment longer, and another tab may have forgotten it all.
      const latest = unsent();
      isTaken = this.handOver(latest.length > 0 ? latest : shown);
    };
    let choice = await this.ask(shown, take);
    while (choice === 'take' && !(await isTaken)) choice = await this.ask(unsent(), take, true);
    if (!choice) return;
    holders.forEach((one) => one.forget(roomId));
    // A person whom a link let in has no inbox to go to, so for them the alert stays.
    if (this.shared.disableSideMenu()) return void this.ask([]);
    this.common.redirectToPage(RoutePaths.activeMessages);
    this.common.closeAllAlert();
  });

  private async ask(
    unsent: readonly UnsentContent[],
    atTap?: () => void,
    wasRefused = false,
  ): Promise<'take' | 'leave' | undefined> {
    const why = this.texts.translate('MESSAGES.YOU_ARE_NOT_PART_TO_CHAT_SESSION');
    const lost = this.texts.translate(
      wasRefused ? 'MESSAGES.YOUR_WORDS_WERE_NOT_COPIED' : 'MESSAGES.YOUR_WORDS_WERE_NOT_SENT',
    );
    const files = await Promise.all(unsent.map((one) => one.files));
    const words = unsent.flatMap(({ text }, at) => [text, ...files[at].map(({ name }) => name)]);
    const lines = words.filter(Boolean).map(escapeHtml).join('<br>').replaceAll('\n', '<br>');
    const leave = { text: 'BUTTONS.GO_TO_INBOX', answer: 'leave' as const };
    const save = files.flat().length > 0 ? 'BUTTONS.SAVE_MY_FILES' : 'BUTTONS.SAVE_MY_WORDS';
    const take = { text: save, answer: 'take' as const, atTap };
    return this.questions.ask<'take' | 'leave'>({
      message: lines ? `${why}<br><br>${lost}<br><i>${lines}</i>` : why,
      cssClass: 'send-form-via-modal  show-button-center',
      mustBeAnswered: true,
      choices: [...(this.shared.disableSideMenu() ? [] : [leave]), ...(lines ? [take] : [])],
    });
  }

  /** False if the device refuses, and the words must stay. */
  private async handOver(unsent: readonly UnsentContent[]): Promise<boolean> {
    const text = unsent.map((one) => one.text).filter(Boolean);
    try {
      if (text.length) await this.clipboard.copy(text.join('\n\n'));
    } catch {
      return false;
    }
    const files = await Promise.all(unsent.map((one) => one.files));
    for (const file of files.flat()) {
      const saved = { blob: file, fileName: file.name, isDownloadDoc: true };
      if (!(await this.files.fetchFileFromBlob(saved)).isDone) return false;
    }
    return true;
  }
}
