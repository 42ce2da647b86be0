import { Service, inject } from '@angular/core';
import { SocketEvents } from '../../core/constants/socket-events';
import { storageKeys } from '../../core/constants/storage-keys';
import { PlatformInfo } from '../../core/device/platform-info';
import { LocalPush } from '../../core/push/local-push';
import type { MessagePollingArgs } from '../../core/socket/socket-protocol';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { getLocalItem } from '../../core/storage/web-storage';

/** Tells the user's phone and the server that a message has reached this device. */
@Service()
export class MessageArrival {
  private readonly localPush = inject(LocalPush);
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  /** Phones get no push for what the open app hears first, so the app puts it into the tray itself. */
  notify({ chatroomId, messageId, localpushData: push }: MessagePollingArgs): void {
    if (!this.platform.isNative || !chatroomId || !messageId || !push?.pushDeepLink) return;
    // The user's choice of today, perhaps made on another device.
    this.shared.userData.update(
      (user) => user && { ...user, notificationSoundName: push.soundname },
    );
    const userData = JSON.stringify({ pushDeepLink: push.pushDeepLink });
    this.localPush.pushLocalNotification({
      id: String(messageId),
      data: { ...push, 'user-data': userData },
    });
  }

  acknowledge({ chatroomId, messageId, type }: MessagePollingArgs): void {
    const user = this.shared.userData();
    this.socket.emitEvent(SocketEvents.messagePollingAck, {
      userid: user?.userId,
      displayName: user?.displayName,
      chatroomId: chatroomId ?? 0,
      messageId: messageId ?? 0,
      type: type ?? '',
      uniqueDeviceId: this.platform.isNative ? (getLocalItem(storageKeys.deviceID) ?? '') : '',
    });
  }
}
