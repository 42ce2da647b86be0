import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { SessionFeature } from '../../core/areas/session-feature';
import { ActivityNames } from '../../core/constants/activity-names';
import { plainLines } from '../../core/helpers/plain-text';
import { LostMembership, type UnsentWords } from '../../core/inbox/lost-membership';
import { ChatPush } from '../../core/push/chat-push';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import {
  WaitingFile,
  readWaitingFiles,
  removeWaitingFiles,
  saveWaitingFiles,
} from '../../core/storage/waiting-files';
import { readWaiting } from '../../core/storage/waiting-messages';
import { TextService } from '../../core/ui/text-service';
import { attachmentText } from '../attachments/attachment-markup';
import { ChatUploads } from '../attachments/chat-uploads';
import { MessageQueue } from './message-queue';
import { MessageSender } from './message-sender';
import { ChatMessagePayload } from './message.records';
import { UnsentNotice } from './unsent-notice';

/** On one connection. What never gets through would be uploaded again and again. */
const maxTries = 3;
const pauseMs = 10_000;
/** Another tab stores the files of a message a moment before the message itself. */
const savingMs = 60_000;

const filesGone = 'ERROR_MESSAGES.FILES_GONE';
const notUploaded = 'ERROR_MESSAGES.FILES_NOT_UPLOADED';

/**
 * Takes the files of queued messages to the server, and has each message sent once its files are
 * there. No other message waits for them.
 */
@Service()
export class MessageUploads implements SessionFeature {
  private readonly activity = inject(ActivityService);
  private readonly push = inject(ChatPush);
  private readonly queue = inject(MessageQueue);
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly texts = inject(TextService);
  private readonly uploads = inject(ChatUploads);

  /** By the message's local id. A reload leaves only what the browser has stored. */
  private readonly files = new Map<string, readonly WaitingFile[]>();
  private readonly running = new Set<string>();
  private readonly tries = new Map<string, number>();
  private nextTry?: ReturnType<typeof setTimeout>;

  constructor() {
    this.shared.onSessionEnd(() => {
      this.files.clear();
      this.running.clear();
      clearTimeout(this.nextTry);
    });
    // It listens before anything can fail.
    inject(UnsentNotice);
    inject(LostMembership).holders.add({
      unsentIn: (roomId) => Promise.all(this.queue.entriesOf(roomId).map((one) => this.words(one))),
      forget: (roomId) =>
        this.queue.entriesOf(roomId).forEach(({ id }) => this.sender.discard(roomId, id)),
    });
    this.sender.queueChanged$.subscribe(({ uniqueId, state }) => {
      if (state === 'deleted') this.forget(uniqueId);
      const entry = this.find(uniqueId);
      if (entry && state === 'sending') void this.upload(entry);
    });
  }

  /** Files may have outlived their message, because the app was closed in between. */
  sessionStarted(): void {
    const entries = Object.values(readWaiting(localStorage)).flat();
    const waiting = new Set(entries.map(({ id }) => id));
    const isOld = (savedAt: number) => savedAt < Date.now() - savingMs;
    void removeWaitingFiles(({ id, savedAt }) => isOld(savedAt) && !waiting.has(id));
  }

  socketConnected(): void {
    this.tries.clear();
    void this.uploadAll();
  }

  send(payload: ChatMessagePayload, files: readonly WaitingFile[]): void {
    this.files.set(payload.id, files);
    this.queue.addUnsaved(payload);
    void this.save(payload, files);
    void this.upload(payload);
  }

  private async save(
    { id, chatroomId, userId }: ChatMessagePayload,
    files: readonly WaitingFile[],
  ) {
    if (!(await saveWaitingFiles({ id, userId, savedAt: Date.now(), files }))) return;
    if (!this.queue.saveWithFiles(chatroomId, id)) void removeWaitingFiles((one) => one.id === id);
  }

  /** One after the other, so that the app's own requests get through. */
  private async uploadAll(): Promise<void> {
    for (const entry of this.queue.uploading()) await this.upload(entry);
  }

  private async upload({ id }: ChatMessagePayload): Promise<void> {
    if (this.running.has(id)) return;
    this.running.add(id);
    await inOneTab(id, () => this.uploadNow(id));
    this.running.delete(id);
  }

  private async uploadNow(id: string): Promise<void> {
    const session = this.shared.endedSessions;
    const files = await this.filesOf(id);
    const entry = this.find(id);
    // Without a connection it waits for the next one.
    if (!entry?.upload || !this.socket.status) return;
    if (!files)
      return this.sender.setAside(entry, 'Its files are gone.', this.texts.translate(filesGone));

    const outcome = await this.uploads.upload(files, 'chat');
    // It would go out under the name of whoever has signed in since.
    if (session !== this.shared.endedSessions) return;
    if (outcome.status === 'uploaded') {
      const { comment, push } = entry.upload;
      const tags = outcome.tags.map(({ message }) => message);
      this.sender.sendUploaded(entry, attachmentText(tags, comment));
      this.forget(id);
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
      clearTimeout(this.nextTry);
      this.nextTry = setTimeout(() => void this.uploadAll(), pauseMs);
    }
  }

  private isGivenUp(id: string): boolean {
    const tries = (this.tries.get(id) ?? 0) + 1;
    this.tries.set(id, tries);
    return this.socket.status && tries >= maxTries;
  }

  private async words({ id, data, upload }: ChatMessagePayload): Promise<UnsentWords> {
    const files = upload && (await this.filesOf(id));
    return { text: plainLines(upload?.comment ?? data), files: files?.map(({ e }) => e) ?? [] };
  }

  private async filesOf(id: string): Promise<readonly WaitingFile[] | undefined> {
    return this.files.get(id) ?? (await readWaitingFiles(id));
  }

  private find(id: string): ChatMessagePayload | undefined {
    return this.queue.uploading().find((entry) => entry.id === id);
  }

  private forget(id: string): void {
    this.files.delete(id);
    void removeWaitingFiles((one) => one.id === id);
  }
}

/** Tabs share the queue, and come back to the network together. */
async function inOneTab(id: string, work: () => Promise<void>): Promise<void> {
  // Browsers have locks only on secure pages.
  const { locks } = navigator as Partial<Navigator>;
  await (locks ? locks.request(`upload ${id}`, work) : work());
}
