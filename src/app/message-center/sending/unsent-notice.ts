import { Service, inject, untracked } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { escapeHtml } from '../../core/helpers/escape-html';
import { LostMembership } from '../../core/inbox/lost-membership';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { InboxClient } from '../store/inbox-client';
import { ThreadStore } from '../store/thread-store';
import { MessageQueue } from './message-queue';
import { MessageSender } from './message-sender';

/** Tells of a message that was not sent while its chat is not in view, and leads to it. */
@Service()
export class UnsentNotice {
  private readonly client = inject(InboxClient);
  private readonly common = inject(CommonService);
  private readonly membership = inject(LostMembership);
  private readonly navigation = inject(NavController);
  private readonly queue = inject(MessageQueue);
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly threads = inject(ThreadStore);

  constructor() {
    this.sender.queueChanged$.subscribe(({ chatroomId, state }) => {
      if (state !== 'notSent') return this.common.dismissPopover(noticeId(chatroomId));
      const openChat = () =>
        void this.navigation.navigateForward(`${RoutePaths.chatRoom}/${chatroomId}`);
      void this.tell(chatroomId, 'BUTTONS.OPEN_CHAT', openChat);
    });
    // The chat itself shows it.
    this.sender.roomJoined$.subscribe(({ roomId }) => this.common.dismissPopover(noticeId(roomId)));
    this.sender.refusedRoom$.subscribe((roomId) => void this.tellIfOut(roomId));
  }

  /** The chat can't be opened any more, so the words are offered without it. */
  private async tellIfOut(roomId: number): Promise<void> {
    const request = this.client.fetchParticipantIds(roomId);
    const members = await firstValueFrom(request).catch(() => undefined);
    const user = untracked(this.shared.userData);
    if (!user || !members || members.includes(String(user.userId))) return;
    const explain = () => void this.membership.notPartOfChatRedirect(roomId);
    await this.tell(roomId, 'BUTTONS.READ_WHY', explain);
  }

  private async tell(roomId: number, text: string, follow: () => void): Promise<void> {
    const id = noticeId(roomId);
    const chat = await this.nameOf(roomId);
    // Several of a chat's messages may fail together. Meanwhile it may be in view, or the session over.
    const isTold = roomId === this.sender.openRoomId || this.common.isMessageOpen(id);
    if (isTold || !this.queue.entriesOf(roomId).length) return;
    this.common.showMessage(chat ? 'MESSAGES.NOT_SENT_IN_CHAT' : 'MESSAGES.NOT_SENT_ELSEWHERE', {
      id,
      isFailure: true,
      params: { chat: escapeHtml(chat ?? '') },
      way: { text, follow },
    });
  }

  /** The inbox lists only some chats, and none before it was opened. */
  private async nameOf(roomId: number): Promise<string | undefined> {
    const listed = this.threads.find(roomId);
    if (listed) return listed.chatHeading;
    const found = await firstValueFrom(this.client.fetchThread(roomId)).catch(() => undefined);
    return found?.message.chatHeading;
  }
}

const noticeId = (roomId: number) => `not-sent-${roomId}`;
