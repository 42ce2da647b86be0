import { Component, inject, input, signal } from '@angular/core';
import { MessagePriority } from '../../../src/app/core/constants/chat-enumerations';
import { parseJson } from '../../../src/app/core/helpers/json';
import { takeLogoutMessage } from '../../../src/app/core/session/logout-message';
import { LogoutService } from '../../../src/app/core/session/logout-service';
import { SessionCheck } from '../../../src/app/core/session/session-check';
import { SocketService } from '../../../src/app/core/socket/socket-service';
import { Questions } from '../../../src/app/core/ui/questions';
import { SessionLosses } from '../../../src/app/core/unsent/session-losses';
import { MessageCenterService, MessageSender } from '../../../src/app/message-center';
import { MessageUploads } from '../../../src/app/message-center/sending/message-uploads';
import type { GalleryStates } from '../state';

/** What the writer remembers from page to page. */
interface Progress {
  written: number;
  /** How many messages somebody would have been told of as unsent. */
  lost: number;
  /** The last page was left by a sign-out. */
  isNewSession: boolean;
}

const progressKey = 'busyWriter';

/**
 * Writes "#1", "#2" … into its rooms in turn, a few whenever the connection comes or goes, and every
 * twentieth with a photo. It goes on after a reload, and signs in again when its session has ended.
 */
@Component({
  template: `<output>{{ written() }} written, {{ waiting() }} waiting, {{ lost }} lost</output>`,
})
class BusyWriter {
  private readonly messages = inject(MessageCenterService);
  private readonly losses = inject(SessionLosses);

  readonly roomIds = input([1001, 1002, 1005]);
  readonly total = input(1000);
  readonly perChange = input(5);

  protected readonly written = signal(0);
  protected readonly waiting = signal(0);
  protected lost = 0;

  constructor() {
    const sender = inject(MessageSender);
    const uploads = inject(MessageUploads);
    const socket = inject(SocketService);
    const last = parseJson<Progress>(sessionStorage.getItem(progressKey) ?? '');
    if (last) {
      this.written.set(last.written);
      this.lost = last.lost;
    }
    sender.acknowledged$.subscribe(() => this.count());
    sender.FailedMessageResendCompleted.subscribe(() => this.count());
    // A reload may come before the photo is stored: only its words are left then.
    sender.queueChanged$.subscribe(({ chatroomId, uniqueId, state }) => {
      if (state !== 'notSent') return;
      this.lost++;
      sender.discard(chatroomId, uniqueId);
      this.remember();
      this.count();
    });
    sender.enterRoom(this.roomIds()[0]);
    socket.socketStatusUpdated.subscribe(() => {
      // The usual second between two tries would make minutes of a hundred cuts.
      socket.socket?.io.reconnectionDelay(1).reconnectionDelayMax(5);
      if (socket.status) {
        sender.socketConnected();
        uploads.socketConnected();
      }
      this.write();
    });
    inject(SessionCheck).follow();
    const logout = inject(LogoutService);
    inject(Questions).ask = async ({ message }: { message?: string }) => {
      this.lost += Number(/\d+/.exec(message!));
      return true as never;
    };
    addEventListener('signout', () => void logout.askToLogout());
    logout.leave = () => {
      this.lost += takeLogoutMessage()?.unsent ?? 0;
      this.remember(true);
      location.reload();
    };
    uploads.sessionStarted();
    socket.connectSocket();
    // The last page was gone before it could hear of its lost connection.
    if (last && !last.isNewSession) this.write();
  }

  private write(): void {
    const last = Math.min(this.written() + this.perChange(), this.total());
    while (this.written() < last) {
      const roomId = this.roomIds()[this.written() % this.roomIds().length];
      this.written.update((written) => written + 1);
      const text = `#${this.written()}`;
      if (this.written() % 20 === 7) this.sendPhoto(text, roomId);
      else this.messages.sendMessage(text, roomId, MessagePriority.NORMAL, {}, []);
    }
    this.remember();
    this.count();
  }

  private sendPhoto(comment: string, roomId: number): void {
    const file = new File(['A photo'], `${comment}.png`, { type: 'image/png' });
    const notification = { pushMessage: comment, chatRoomOrToId: roomId, userId: '0' };
    this.messages.sendFiles(
      {
        chatroomId: roomId,
        files: [{ id: comment, file }],
        comment,
        push: [{ roomId }, {}, notification],
      },
      {},
      [],
    );
  }

  private count(): void {
    this.waiting.set(this.losses.outbox.count());
  }

  private remember(isNewSession = false): void {
    const progress: Progress = { written: this.written(), lost: this.lost, isNewSession };
    sessionStorage.setItem(progressKey, JSON.stringify(progress));
  }
}

export const states: GalleryStates = { busy: { component: BusyWriter } };
