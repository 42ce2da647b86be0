/*
 * Asks the server for a room in which a masked message can be answered, and takes the user there.
 * A room id in the answer leads on to open(), which brings the thread list up to date before it
 * navigates; an answer without one has its message shown instead. isAsking tells the template side
 * how long this lasts.
 */
import { Injectable, inject, signal } from '@angular/core';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { RoutePaths } from '../../core/constants/route-paths';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { Failures } from '../../core/ui/failures';
import { NavController } from '../../core/ui/nav-controller';
import { ThreadStore } from '../../message-center';
import { Room } from '../page/room';

/** All recipients share a masked room, so an answer is written in a room of its own. */
@Injectable()
export class MaskedReply {
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly navCtrl = inject(NavController);
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);
  private readonly store = inject(ThreadStore);

  private readonly asking = signal(false);
  readonly isAsking = this.asking.asReadonly();

  readonly maskedMessageReply = oneAtATime(async () => {
    this.asking.set(true);
    const answer = await this.failure.answerOf(
      this.http.doPost<{ chatroomId?: number | string; message?: string }>({
        endpoint: ApiEndpoints.maskedMessageReply,
        payload: { chatroomId: String(this.room.roomId), language: navigator.language },
      }),
    );
    if (answer?.chatroomId) await this.open(String(answer.chatroomId));
    else if (answer) this.failure.show(answer.message);
    // Comes after open() has been awaited, so isAsking stays true through the navigation as well.
    this.asking.set(false);
  });

  private async open(replyRoomId: string): Promise<void> {
    // A list that isn't there needs no change; in one that is, the reply room takes the place of
    // this one.
    if (this.store.messageList()) {
      this.store.removeThread(this.room.roomId);
      this.shared.messageListUpdated.next(null);
      this.store.addNewChatFromAPI(replyRoomId);
    }
    // The user may have left the room while the request ran, and isn't pulled into another one
    // then. The list has been changed by now all the same.
    if (!this.room.isInView) return;
    await this.navCtrl.navigateForward(`${RoutePaths.activeMessages}/chat/${replyRoomId}`, {
      replaceUrl: true,
    });
  }
}
