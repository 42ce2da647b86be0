/*
 * Signs a chat message or takes its signature off, and carries the result to the server, the row
 * on screen and the other members. Both directions run in the same order: a post to one endpoint
 * with its own action name, a check of the reply, then the row, the socket event and the activity
 * record. Nothing local changes before the reply is accepted, so a refusal leaves nothing to undo.
 * Signatures of others come in through the room channel and go straight to the row, without a
 * request or a record.
 */
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { SocketEvents } from '../../core/constants/socket-events';
import { HttpRequestOptions } from '../../core/http/http-request-options';
import { HttpService } from '../../core/http/http-service';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { Failures } from '../../core/ui/failures';
import { SignatureModal } from '../../shared-ui/signature/signature-modal';
import { RoomChannel } from '../channel/room-channel';
import { ChatMessage } from '../chat-records';
import { RoomHistory } from '../history/room-history';
import { fullImageUrl } from '../markup/file-urls';
import { Room } from '../page/room';

interface SignatureReply {
  success?: boolean;
  /** The stored picture. */
  content?: string;
  message?: string;
}

/** Puts a drawn signature under a message of the user's own, and follows those of the others. */
@Injectable()
export class MessageSigning {
  private readonly activity = inject(ActivityService);
  private readonly failures = inject(Failures);
  private readonly history = inject(RoomHistory);
  private readonly http = inject(HttpService);
  private readonly pad = inject(SignatureModal);
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  /**
   * The subscription starts with the instance, so news of others reaches the history for as long
   * as this service lives. takeUntilDestroyed() without an argument needs an injection context,
   * which the constructor provides.
   */
  constructor() {
    inject(RoomChannel)
      .signature$.pipe(takeUntilDestroyed())
      .subscribe(({ id, sign }) => this.history.updateRow(id, { sign }));
  }

  /**
   * A pad that gives no picture ends it here, before any request.
   */
  async presentSignatureModal(row: ChatMessage): Promise<void> {
    const imageData = await this.pad.presentSignatureModal();
    if (imageData) await this.doSignWithImage(row, imageData);
  }

  async removeSign(row: ChatMessage): Promise<void> {
    // Removal posts the entire row as a form, whereas signing sends just the id and the picture.
    const reply = await this.post('removeSignature', { payload: row, contentType: 'form' });
    if (!reply) return;
    // Only an explicit false is a refusal here; a reply that leaves success out goes on as a
    // removal.
    if (reply.success === false) return this.failures.show(reply.message);
    const { id } = row;
    const { roomId, currentUser: userId } = this.room;
    // The field is a string that holds either a picture or this constant, so an unsigned row gets
    // the constant and not a boolean.
    this.history.updateRow(id, { sign: AppConstants.falseAsString });
    // This event carries the room id as a string, while signatureToUser carries it as a number;
    // ClientEvents declares them so.
    this.socket.emitEvent(SocketEvents.removeSignature, { id, userId, chatroomId: String(roomId) });
    this.report(id, ActivityNames.removeSignMessage, ActivityNames.removeSignMessageDes);
  }

  private async doSignWithImage({ id }: ChatMessage, imageData: string): Promise<void> {
    const reply = await this.post('uploadSignature', { payload: { id, sign: imageData } });
    if (!reply) return;
    // Success alone is not enough: without a stored picture there is nothing to put in the row, so
    // a missing or empty content ends in the failure message too.
    const sign = reply.success && reply.content;
    if (!sign) return this.failures.show(reply.message);
    const { roomId: chatroomId, currentUser: userId } = this.room;
    // The row keeps the picture as the server named it, while the others are sent what
    // fullImageUrl makes of it.
    this.history.updateRow(id, { sign });
    this.socket.emitEvent(SocketEvents.signatureToUser, {
      id,
      sign: fullImageUrl(sign),
      userId,
      chatroomId,
    });
    this.report(id, ActivityNames.signMessage, ActivityNames.signMessageDes);
  }

  /**
   * The request is spread last, so a caller adds its payload and content type, and would override
   * the endpoint or the action if it named them.
   */
  private post(action: string, request: HttpRequestOptions): Promise<SignatureReply | undefined> {
    return this.failures.answerOf(
      this.http.doPost<SignatureReply>({
        endpoint: ApiEndpoints.chatSignatureAction,
        extraParams: { action },
        ...request,
      }),
    );
  }

  private report(messageId: string, name: string, desConstant: string): void {
    const data = {
      displayName: this.shared.userData()?.displayName,
      messageId,
      chatroomId: this.room.roomId,
    };
    this.activity.trackActivity({
      type: ActivityNames.messaging,
      name,
      des: { data, desConstant },
    });
  }
}
