import { Service, WritableSignal, inject, signal } from '@angular/core';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { SharedService } from '../../core/state/shared-service';
import type { AttachmentPreview } from '../attachments/attached-files';

/** What has been written and chosen for a room's next message. */
export interface RoomDraft {
  /** The markup of the box, with its quotes. */
  readonly message: WritableSignal<string>;
  readonly priority: WritableSignal<MessagePriority>;
  /** In the order of choice. */
  readonly files: WritableSignal<readonly AttachmentPreview[]>;
}

/** Each room's draft outlasts its page, and ends with the session. */
@Service()
export class RoomDrafts {
  private readonly drafts = new Map<number, RoomDraft>();

  constructor() {
    inject(SharedService).onSessionEnd(() => this.drafts.clear());
  }

  of(roomId: number): RoomDraft {
    const draft = this.drafts.get(roomId) ?? {
      message: signal(''),
      priority: signal<MessagePriority>(MessagePriority.NORMAL),
      files: signal([]),
    };
    this.drafts.set(roomId, draft);
    return draft;
  }
}
