import { Component, inject, input, signal } from '@angular/core';
import { MessagePriority } from '../../../src/app/core/constants/chat-enumerations';
import { SocketService } from '../../../src/app/core/socket/socket-service';
import { MessageCenterService, MessageSender } from '../../../src/app/message-center';
import type { GalleryStates } from '../state';

/** Writes "#1", "#2" … into its rooms in turn, a few whenever the connection comes or goes. */
@Component({ template: '<output>{{ acknowledged() }} acknowledged</output>' })
class BusyWriter {
  private readonly messages = inject(MessageCenterService);

  readonly roomIds = input([1001, 1002, 1005]);
  readonly total = input(1000);
  readonly perChange = input(5);

  protected readonly acknowledged = signal(0);
  private written = 0;

  constructor() {
    const sender = inject(MessageSender);
    const socket = inject(SocketService);
    const ids = new Set<string>();
    sender.acknowledged$.subscribe(({ uniqueId }) => this.acknowledged.set(ids.add(uniqueId).size));
    sender.enterRoom(this.roomIds()[0]);
    socket.socketStatusUpdated.subscribe(() => {
      // The usual second between two tries would make minutes of a hundred cuts.
      socket.socket?.io.reconnectionDelay(1).reconnectionDelayMax(5);
      if (socket.status) sender.socketConnected();
      this.write();
    });
    socket.connectSocket();
  }

  private write(): void {
    const last = Math.min(this.written + this.perChange(), this.total());
    while (this.written < last) {
      const roomId = this.roomIds()[this.written++ % this.roomIds().length];
      this.messages.sendMessage(`#${this.written}`, roomId, MessagePriority.NORMAL, {}, []);
    }
  }
}

export const states: GalleryStates = { busy: { component: BusyWriter } };
