import { Service, WritableSignal, inject, signal } from '@angular/core';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { plainLines } from '../../core/helpers/plain-text';
import { LostMembership } from '../../core/inbox/lost-membership';
import { SharedService } from '../../core/state/shared-service';
import { UnsavedInput } from '../../core/ui/unsaved-input';
import type { AttachmentPreview } from '../attachments/attached-files';
import { isBlankMessage } from './composer-markup';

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
  private readonly drafts = new Map<string, RoomDraft>();

  constructor() {
    inject(SharedService).onSessionEnd(() => this.drafts.clear());
    const unsaved = inject(UnsavedInput);
    unsaved.holdAtReload(() => [...this.drafts.values()].some(hasContent));
    unsaved.holdAtSignOut(() => [...this.drafts.values()].some(hasContent));
    inject(LostMembership).holders.add({
      unsentIn: async (roomId) =>
        this.draftsOf(roomId).map(({ message, files }) => ({
          text: plainLines(message()),
          files: files().map(({ file }) => file),
        })),
      forget: (roomId) =>
        this.draftsOf(roomId).forEach(({ message, files }) => {
          message.set('');
          files.set([]);
        }),
    });
  }

  /** A visit's chat shows the same room, but its box takes plain text only. */
  of(roomId: number, place: 'room' | 'visit' = 'room'): RoomDraft {
    const key = `${place} ${roomId}`;
    const draft = this.drafts.get(key) ?? {
      message: signal(''),
      priority: signal<MessagePriority>(MessagePriority.NORMAL),
      files: signal([]),
    };
    this.drafts.set(key, draft);
    return draft;
  }

  private draftsOf(roomId: number): RoomDraft[] {
    return [this.of(roomId), this.of(roomId, 'visit')].filter(hasContent);
  }
}

function hasContent({ files, message }: RoomDraft): boolean {
  return files().length > 0 || !isBlankMessage(message());
}
