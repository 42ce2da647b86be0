import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { SharedService } from '../../core/state/shared-service';
import { UnsavedInput } from '../../core/unsent/unsaved-input';
import { UnsentFile, readUnsentFiles, saveUnsentFiles } from '../../core/unsent/unsent-files';
import { isKept, removeLeftFiles } from '../../core/unsent/unsent-messages';
import { MessageQueue } from './message-queue';
import { ChatMessagePayload } from './message.records';

const { attachment } = AppConstants.messageInputType;

/**
 * Holds the files of each message from Send until the message has left the queue. They stay after
 * their upload too: its writer may be taken out of the chat before it is sent, and want them back.
 */
@Service()
export class MessageFiles {
  private readonly queue = inject(MessageQueue);

  /** By the message's local id. A reload leaves only what the browser has stored. */
  private readonly files = new Map<string, readonly UnsentFile[]>();
  private readonly saving = new Set<string>();

  constructor() {
    inject(SharedService).onSessionEnd(() => {
      this.files.clear();
      this.saving.clear();
    });
    inject(UnsavedInput).holdAtReload(() => this.saving.size > 0);
    this.queue.removed$.subscribe(({ id, type }) => {
      this.files.delete(id);
      if (type === attachment) void removeLeftFiles();
    });
  }

  /** The message waits in the queue already, so that nobody takes its files for left ones. */
  async keep({ id, chatroomId }: ChatMessagePayload, files: readonly UnsentFile[]): Promise<void> {
    this.files.set(id, files);
    this.saving.add(id);
    const isSaved = await saveUnsentFiles(id, files);
    this.saving.delete(id);
    if (isSaved && isKept(id)) return;
    this.queue.keepInPage(chatroomId, id);
    // It may have been sent or deleted meanwhile, or its session have ended.
    void removeLeftFiles();
  }

  /** Nothing when they are lost, or there never were any. */
  async of({ id, type }: ChatMessagePayload): Promise<readonly UnsentFile[] | undefined> {
    if (type !== attachment) return undefined;
    return this.files.get(id) ?? (await readUnsentFiles(id));
  }
}
