import { Service, inject, untracked } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { EMPTY, catchError, firstValueFrom } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { escapeHtml } from '../../core/helpers/escape-html';
import { LostMembership } from '../../core/inbox/lost-membership';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { InboxClient } from '../store/inbox-client';
import { ThreadStore } from '../store/thread-store';
import { MessageSender } from './message-sender';

/** Tells of a message that was not sent while its chat is not in view, and leads to it. */
@Service()
export class UnsentNotice {
  private readonly client = inject(InboxClient);
  private readonly common = inject(CommonService);
  private readonly membership = inject(LostMembership);
  private readonly navigation = inject(NavController);
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly threads = inject(ThreadStore);

  constructor() {
    this.sender.queueChanged$.subscribe(({ chatroomId, state }) => {
      if (state !== 'notSent') return this.common.dismissPopover(noticeId(chatroomId));
      const openChat = () =>
        void this.navigation.navigateForward(`${RoutePaths.chatRoom}/${chatroomId}`);
      this.tell(chatroomId, 'BUTTONS.OPEN_CHAT', openChat);
    });
    this.sender.refusedRoom$.subscribe((roomId) => void this.tellIfOut(roomId));
  }

  /** The chat can't be opened any more, so the words are offered without it. */
  private async tellIfOut(roomId: number): Promise<void> {
    const request = this.client.fetchParticipantIds(roomId).pipe(catchError(() => EMPTY));
    const members = await firstValueFrom(request, { defaultValue: undefined });
    const user = untracked(this.shared.userData);
    if (!user || !members || members.includes(String(user.userId))) return;
    const explain = () => void this.membership.notPartOfChatRedirect(roomId);
    this.tell(roomId, 'BUTTONS.READ_WHY', explain);
  }

  private tell(roomId: number, text: string, follow: () => void): void {
    const id = noticeId(roomId);
    // Several of a chat's messages may fail together.
    if (roomId === this.sender.openRoomId || this.common.isMessageOpen(id)) return;
    const chat = this.threads.find(roomId)?.chatHeading;
    this.common.showMessage(chat ? 'MESSAGES.NOT_SENT_IN_CHAT' : 'MESSAGES.NOT_SENT_ELSEWHERE', {
      id,
      isFailure: true,
      params: { chat: escapeHtml(chat ?? '') },
      way: { text, follow },
    });
  }
}

const noticeId = (roomId: number) => `not-sent-${roomId}`;
