import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import { createMessageUniqueId } from '../../core/helpers/ids';
import type { Id } from '../../core/helpers/ids';
import { QueryParams } from '../../core/http/http-request-options';
import { HttpService } from '../../core/http/http-service';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { attachmentText } from '../attachments/attachment-markup';
import { InboxClient } from '../store/inbox-client';
import { withOwnMessage } from '../store/thread-changes';
import { ThreadStore } from '../store/thread-store';
import { MessageQueue } from './message-queue';
import {
  RoomRow,
  fetchMessageUniqueId,
  getMessageChatIndex,
  isFirstChat,
  showIncomingMessage,
} from './message-rules';
import { MessageSender } from './message-sender';
import { MessageUploads } from './message-uploads';
import {
  ChatMessage,
  ChatMessagePayload,
  IncomingMessage,
  PendingUpload,
  RoomData,
  SendOptions,
} from './message.records';
import { Author, setUserMessageServerData } from './routing-data';
import { localRow, textPayload } from './text-payload';
import { ForwardData, ForwardResult, ThreadForwarder } from './thread-forwarder';

const typingTimeoutMs = 2000;
/** The server cuts the connection at 1,000,000, and a message also says how it is to be routed. */
const maxTextBytes = 950_000;
const tooLong = 'ERROR_MESSAGES.MESSAGE_TOO_LONG';

export interface ChosenFile {
  id: string;
  file: File;
  /** How it shows until the server has it, once that is known. */
  markup?: string;
}

/** What a chat needs to write and to read, in one place. */
@Service()
export class MessageCenterService {
  private readonly client = inject(InboxClient);
  private readonly common = inject(CommonService);
  private readonly forwarder = inject(ThreadForwarder);
  private readonly http = inject(HttpService);
  private readonly push = inject(OutgoingPush);
  private readonly queue = inject(MessageQueue);
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly store = inject(ThreadStore);
  private readonly texts = inject(TextService);
  private readonly uploads = inject(MessageUploads);

  readonly FailedMessageResendCompleted = this.sender.FailedMessageResendCompleted.asObservable();
  readonly fetchMessageUniqueId = fetchMessageUniqueId;
  readonly getMessageChatIndex = getMessageChatIndex;
  readonly isFirstChat = isFirstChat;

  private typingTimeout?: ReturnType<typeof setTimeout>;

  /** The rows with the new one behind them; the very same list when nothing was sent. */
  sendMessage<Row extends RoomRow>(
    text: string,
    roomId: Id | undefined,
    priorityId: number,
    room: RoomData | undefined,
    rows: readonly Row[],
    options: SendOptions = {},
    mentionedUsers?: readonly Id[],
    repliedTo?: readonly Id[],
  ): readonly (Row | ChatMessage)[] {
    const author = this.author();
    const chatroomId = String(roomId || this.shared.roomID() || '');
    if (!text.trim() || !chatroomId || !author || !this.takesText(text)) return rows;
    const isPatient = Number(author.user.group) === AppConstants.patientGroupId;
    const mayPush = !isPatient || this.push.checkBranchHours(true).isWorkingHours;
    const written = {
      id: createMessageUniqueId(chatroomId, author.user.userId),
      time: Date.now() / 1000,
      language: navigator.language,
      pushText: mayPush ? this.texts.translate('MESSAGES.NOTIFICATION_MESSAGE') : undefined,
      ...{ chatroomId, text, priorityId, mentionedUsers, repliedTo, room, options },
    };
    const payload = setUserMessageServerData(textPayload(written, author), room, rows, author);
    this.sender.send(payload, { isFirst: isFirstChat(rows) });
    return [...rows, localRow(payload)];
  }

  /** False when the text is too long for the server, of which the user is told. */
  takesText(text: string): boolean {
    // As it travels: quotes are escaped, and most scripts take more than a byte a letter.
    const { length } = new TextEncoder().encode(JSON.stringify(text));
    if (length > maxTextBytes) this.common.showMessage(tooLong);
    return length <= maxTextBytes;
  }

  /** The row of a message with files. It shows them as they are here until the server has them. */
  sendFiles(
    message: { chatroomId: Id; priorityId?: number; files: readonly ChosenFile[] } & Pick<
      PendingUpload,
      'comment' | 'push'
    >,
    room: RoomData | undefined,
    rows: readonly RoomRow[],
  ): ChatMessage | undefined {
    const author = this.author();
    if (!author) return undefined;
    const { chatroomId, comment, files, priorityId, push } = message;
    const id = createMessageUniqueId(chatroomId, author.user.userId);
    const previews = files.map(({ file, markup }) => markup ?? escapeHtml(file.name));
    const payload: ChatMessagePayload = {
      data: attachmentText(previews, comment),
      chatroomId: String(chatroomId),
      type: AppConstants.messageInputType.attachment,
      id,
      uniqueId: id,
      insert: true,
      language: navigator.language,
      userId: author.user.userId,
      priorityId,
      upload: { comment, push, sent: Date.now() / 1000 },
    };
    this.uploads.send(
      setUserMessageServerData(payload, room, rows, author),
      files.map((one) => ({ id: one.id, e: one.file })),
    );
    return this.rowOf(payload);
  }

  /** The room's queued messages as its rows. */
  getFailedMessages(roomId: Id | undefined): ChatMessage[] {
    if (!roomId) return [];
    return this.queue.entriesOf(roomId).map((entry) => ({ ...entry, ...this.rowOf(entry) }));
  }

  fetchChatMessages<Reply = unknown>(query: QueryParams, loader = false): Observable<Reply> {
    return this.http.doGet({ endpoint: ApiEndpoints.getChatMessages, extraParams: query, loader });
  }

  updateDeliveryOrReadStatus(roomId: Id | readonly Id[], read = true): Observable<unknown> {
    return this.client.updateDeliveryOrReadStatus(roomId, read);
  }

  /** The inbox hears only of what others write, so the room tells it of the user's own messages. */
  updateChatMessageListDetails(
    thread: { chatroomId: Id } | undefined,
    message: IncomingMessage,
  ): void {
    if (Number(message.userId) !== Number(this.shared.userData()?.userId)) return;
    const row = this.store.updateThread(thread?.chatroomId, (one) => withOwnMessage(one, message));
    if (!row) return;
    this.store.announce(row, 0);
    this.store.sortMessageList(false);
  }

  showIncomingMessage(
    message: Pick<IncomingMessage, 'userId' | 'insertionStatus'>,
    filter: Id | undefined,
  ): boolean {
    return showIncomingMessage(message, filter, this.shared.userData()?.userId);
  }

  userTyping(): void {
    this.sender.sendTyping(this.texts.translate('LABELS.TYPING'));
    clearTimeout(this.typingTimeout);
    this.typingTimeout = setTimeout(() => this.sender.sendTyping(false), typingTimeoutMs);
  }

  /** Nothing comes back, and nobody is called, when the request itself failed. */
  async doForwardMessage(
    { forwardData }: { forwardData: ForwardData },
    callback?: (result: ForwardResult) => void,
  ): Promise<ForwardResult | undefined> {
    const result = await this.forwarder.forward(forwardData);
    if (result) callback?.(result);
    return result;
  }

  /** A message with files does not name its author. */
  private rowOf(entry: ChatMessagePayload): ChatMessage {
    const user = this.shared.userData();
    return localRow({ displayName: user?.displayName, avatar: user?.profileImageUrl, ...entry });
  }

  private author(): Author | undefined {
    const user = this.shared.userData();
    return (
      user && {
        user,
        privileges: this.shared.userPermissions(),
        isWorkingHour: this.push.checkBranchHours(false).isWorkingHours,
      }
    );
  }
}
