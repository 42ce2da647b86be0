/*
 * Carries messages with files from the queue, through the upload, to the sender. An upload starts
 * from one of four places: `send`, a new connection, the retry timer, or a queue change to
 * `sending`; all of them pass through `upload`, which lets one run per message go on at a time.
 * `uploadNow` then looks the message up again after each wait, because it can be deleted or the
 * session can end meanwhile. The outcome decides whether the message is sent, set aside for its
 * writer, or left for the next round. `running`, `tries` and the single timer are shared by all
 * messages.
 */
import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { SessionFeature } from '../../core/areas/session-feature';
import { ActivityNames } from '../../core/constants/activity-names';
import { inOneTab } from '../../core/helpers/in-one-tab';
import { plainLines } from '../../core/helpers/plain-text';
import { LostMembership, type UnsentContent } from '../../core/inbox/lost-membership';
import { ChatPush } from '../../core/push/chat-push';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import type { UnsentFile } from '../../core/unsent/unsent-files';
import { removeLeftFiles } from '../../core/unsent/unsent-messages';
import { attachmentText, commentOf } from '../attachments/attachment-markup';
import { ChatUploads } from '../attachments/chat-uploads';
import { MessageFiles } from './message-files';
import { MessageQueue } from './message-queue';
import { MessageSender } from './message-sender';
import { ChatMessagePayload } from './message.records';
import { UnsentNotice } from './unsent-notice';

/** On one connection. What never gets through would be uploaded again and again. */
const maxTries = 3;
/**
 * The pause after a failed try before all waiting uploads are gone through again.
 */
const pauseMs = 10_000;

const filesGone = 'ERROR_MESSAGES.FILES_GONE';
const notUploaded = 'ERROR_MESSAGES.FILES_NOT_UPLOADED';

/**
 * Takes the files of queued messages to the server, and has each message sent once its files are
 * there. No other message waits for them.
 */
@Service()
export class MessageUploads implements SessionFeature {
  private readonly activity = inject(ActivityService);
  private readonly files = inject(MessageFiles);
  private readonly push = inject(ChatPush);
  private readonly queue = inject(MessageQueue);
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly texts = inject(TextService);
  private readonly uploads = inject(ChatUploads);

  /**
   * Ids of the messages whose upload is under way, so that a reconnect or the timer doesn't start
   * a second one beside it.
   */
  private readonly running = new Set<string>();
  /**
   * Failed tries by message id. Only a new connection clears the counts.
   */
  private readonly tries = new Map<string, number>();
  private nextTry?: ReturnType<typeof setTimeout>;

  constructor() {
    // Clearing `running` lets the next session start afresh. An upload that is still in flight is
    // not stopped here; it notices the end by itself through `endedSessions`.
    this.shared.onSessionEnd(() => {
      this.running.clear();
      clearTimeout(this.nextTry);
    });
    // It listens before anything can fail.
    inject(UnsentNotice);
    inject(LostMembership).holders.add({
      unsentIn: (roomId) => this.queue.entriesOf(roomId).map((one) => this.words(one)),
      forget: (roomId) =>
        this.queue.entriesOf(roomId).forEach(({ id }) => this.sender.discard(roomId, id)),
    });
    this.sender.queueChanged$.subscribe(({ uniqueId, state }) => {
      // Changes are reported for text messages too; those are not among the uploads, so nothing is
      // found and nothing happens.
      const entry = this.find(uniqueId);
      if (entry && state === 'sending') void this.upload(entry);
    });
  }

  sessionStarted(): void {
    void removeLeftFiles();
  }

  socketConnected(): void {
    this.tries.clear();
    void this.uploadAll();
  }

  /**
   * The message must be in the queue before the upload starts, since `uploadNow` gives up on an id
   * that it can't find there. Storing the files isn't awaited, so a slow database doesn't hold up
   * the sending.
   */
  send(payload: ChatMessagePayload, files: readonly UnsentFile[]): void {
    this.queue.addToFailedMessages([payload], payload.chatroomId);
    void this.files.keep(payload, files);
    void this.upload(payload);
  }

  /** One after the other, so that the app's own requests get through. */
  private async uploadAll(): Promise<void> {
    for (const entry of this.queue.uploading()) await this.upload(entry);
  }

  private async upload(message: ChatMessagePayload): Promise<void> {
    const { id } = message;
    if (this.running.has(id)) return;
    this.running.add(id);
    await inOneTab(`upload ${id}`, () => this.uploadNow(message));
    this.running.delete(id);
  }

  private async uploadNow(message: ChatMessagePayload): Promise<void> {
    const { id } = message;
    // Read before the first wait, so that a session ending at any point during the upload shows as
    // a difference afterwards.
    const session = this.shared.endedSessions;
    const files = await this.files.of(message);
    // Looked up after the wait, not taken from the argument, because the message may have been
    // deleted in the meantime. The connection is checked before the files, so missing files are
    // only reported once there is a connection.
    const entry = this.find(id);
    // Without a connection it waits for the next one.
    if (!entry?.upload || !this.socket.status) return;
    if (!files)
      return this.sender.setAside(entry, 'Its files are gone.', this.texts.translate(filesGone));

    const outcome = await this.uploads.upload(files, 'chat');
    // It would go out under the name of whoever has signed in since.
    if (session !== this.shared.endedSessions) return;
    if (outcome.status === 'uploaded') {
      // Its writer may have said meanwhile that it is urgent.
      const { comment, push } = this.find(id)?.upload ?? entry.upload;
      const tags = outcome.tags.map(({ message }) => message);
      // A false result means that the message didn't go on to be sent, for example because it was
      // deleted during the upload. The members must then get no notification and no activity is
      // recorded.
      if (!this.sender.sendUploaded(entry, attachmentText(tags, comment))) return;
      this.push.inviteAndForwardPushNotification(...push);
      this.activity.trackActivity({
        type: ActivityNames.communication,
        name: ActivityNames.fileUpload,
        des: ActivityNames.fileUploadDes,
      });
    } else if (outcome.status === 'refused') {
      this.sender.setAside(entry, 'A file was refused.', outcome.message);
    } else if (outcome.status === 'failed' || this.isGivenUp(id)) {
      this.sender.setAside(entry, 'The upload failed.', this.texts.translate(notUploaded));
    } else {
      // There is one timer for all messages, and each failure starts it again. With failures at 0
      // and 4 seconds, the next round begins at 14 seconds and takes in both.
      clearTimeout(this.nextTry);
      this.nextTry = setTimeout(() => void this.uploadAll(), pauseMs);
    }
  }

  /**
   * Counts the try as well as judging it, so it must be called once per failure. On a steady
   * connection the results are false, false, true. Without a connection the count rises but the
   * answer stays false, and the next connection clears it.
   */
  private isGivenUp(id: string): boolean {
    const tries = (this.tries.get(id) ?? 0) + 1;
    this.tries.set(id, tries);
    return this.socket.status && tries >= maxTries;
  }

  private words(message: ChatMessagePayload): UnsentContent {
    // Files that can't be found become an empty list, so the text is still offered.
    const files = this.files.of(message).then((found = []) => found.map(({ e }) => e));
    // While the upload is pending the comment is kept apart; later it has to be taken out of the
    // finished markup. An empty comment counts as present and is not looked up there.
    return { text: plainLines(message.upload?.comment ?? commentOf(message.data)), files };
  }

  /**
   * Finds nothing once the message is no longer among the pending uploads. Before the upload that
   * ends the run; after it, `uploadNow` falls back on the entry it already holds.
   */
  private find(id: string): ChatMessagePayload | undefined {
    return this.queue.uploading().find((entry) => entry.id === id);
  }
}
