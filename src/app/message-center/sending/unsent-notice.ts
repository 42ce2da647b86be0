import { Service, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { filter } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { Questions } from '../../core/ui/questions';
import { ThreadStore } from '../store/thread-store';
import { MessageSender } from './message-sender';

/** Tells of a message that was not sent while its chat is not in view, and offers to go there. */
@Service()
export class UnsentNotice {
  private readonly navigation = inject(NavController);
  private readonly questions = inject(Questions);
  private readonly sender = inject(MessageSender);
  private readonly threads = inject(ThreadStore);

  /** Several of a chat's messages may fail together. */
  private readonly asked = new Set<number>();

  constructor() {
    this.sender.queueChanged$
      .pipe(filter(({ state }) => state === 'notSent'))
      .subscribe(({ chatroomId }) => void this.tell(chatroomId));
  }

  private async tell(roomId: number): Promise<void> {
    if (roomId === this.sender.openRoomId || this.asked.has(roomId)) return;
    this.asked.add(roomId);
    const chat = this.threads.find(roomId)?.chatHeading;
    const isWanted = await this.questions.ask({
      message: chat ? 'MESSAGES.NOT_SENT_IN_CHAT' : 'MESSAGES.NOT_SENT_ELSEWHERE',
      params: { chat: chat ?? '' },
      deed: 'BUTTONS.OPEN_CHAT',
      refusal: 'BUTTONS.LATER',
    });
    this.asked.delete(roomId);
    if (isWanted) void this.navigation.navigateForward(`${RoutePaths.chatRoom}/${roomId}`);
  }
}
