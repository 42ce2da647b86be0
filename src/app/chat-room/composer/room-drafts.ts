import {
  Injector,
  Service,
  WritableSignal,
  effect,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { plainLines } from '../../core/helpers/plain-text';
import { LostMembership } from '../../core/inbox/lost-membership';
import { SharedService } from '../../core/state/shared-service';
import { keepDraft, readKeptDraft } from '../../core/storage/kept-drafts';
import { UnsavedInput } from '../../core/ui/unsaved-input';
import type { AttachmentPreview } from '../attachments/attached-files';
import { formatMessage, isBlankMessage } from './composer-markup';

/** What has been written and chosen for a room's next message. */
export interface RoomDraft {
  /** The markup of the box, with its quotes. */
  readonly message: WritableSignal<string>;
  readonly priority: WritableSignal<MessagePriority>;
  /** In the order of choice. */
  readonly files: WritableSignal<readonly AttachmentPreview[]>;
}

/** Each room's draft outlasts its page, and ends with the session. All but its files survives a reload. */
@Service()
export class RoomDrafts {
  private readonly injector = inject(Injector);
  private readonly shared = inject(SharedService);

  private readonly drafts = new Map<string, RoomDraft>();
  private readonly endKeeping: (() => void)[] = [];

  constructor() {
    this.shared.onSessionEnd(() => {
      this.endKeeping.splice(0).forEach((end) => end());
      this.drafts.clear();
    });
    const unsaved = inject(UnsavedInput);
    unsaved.holdAtReload(() =>
      [...this.drafts].some(([key, draft]) => draft.files().length > 0 || !this.isKept(key, draft)),
    );
    // Also what is kept: a sign-out in another tab may have emptied the store already, or not yet.
    unsaved.holdAtSignOut(() => [...this.drafts.values()].some(hasContent));
    inject(LostMembership).holders.add({
      unsentIn: async (roomId) =>
        this.draftsOf(roomId).map(({ message, files }) => ({
          // Those who are mentioned stand in the box as buttons.
          text: plainLines(formatMessage(message())),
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
    // What asks may be computed, where no effect can begin.
    return this.drafts.get(key) ?? untracked(() => this.takeUp(key));
  }

  private takeUp(key: string): RoomDraft {
    const kept = readKeptDraft(this.userId(), key);
    const draft: RoomDraft = {
      message: signal(kept?.message ?? ''),
      priority: signal<MessagePriority>(kept?.priority ?? MessagePriority.NORMAL),
      files: signal([]),
    };
    this.drafts.set(key, draft);
    const keeping = effect(
      () => {
        const [message, priority] = [draft.message(), draft.priority()];
        // The page of a session that has ended stays in view until the next one has slid in.
        if (!untracked(this.shared.userData)) return;
        keepDraft(this.userId(), key, isBlankMessage(message) ? undefined : { message, priority });
      },
      { injector: this.injector },
    );
    this.endKeeping.push(() => keeping.destroy());
    return draft;
  }

  private draftsOf(roomId: number): RoomDraft[] {
    return [this.of(roomId), this.of(roomId, 'visit')].filter(hasContent);
  }

  private isKept(key: string, { message }: RoomDraft): boolean {
    return isBlankMessage(message()) || readKeptDraft(this.userId(), key)?.message === message();
  }

  private userId() {
    return untracked(this.shared.userData)?.userId;
  }
}

function hasContent({ files, message }: RoomDraft): boolean {
  return files().length > 0 || !isBlankMessage(message());
}
