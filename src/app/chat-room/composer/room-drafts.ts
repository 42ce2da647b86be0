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
import { UnsavedInput } from '../../core/ui/unsaved-input';
import type { AttachmentPreview } from '../attachments/attached-files';
import { isBlankMessage } from './composer-markup';
import { hasKeptText, keepText, readKeptText } from './kept-texts';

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
    // Since a reload, not every room has been opened again.
    unsaved.holdAtSignOut(
      () => [...this.drafts.values()].some(hasContent) || hasKeptText(this.ownKey('')),
    );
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
    // What asks may be computed, where no effect can begin.
    return this.drafts.get(key) ?? untracked(() => this.takeUp(key));
  }

  private takeUp(key: string): RoomDraft {
    const kept = readKeptText(this.ownKey(key));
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
        keepText(this.ownKey(key), isBlankMessage(message) ? undefined : { message, priority });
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
    return isBlankMessage(message()) || readKeptText(this.ownKey(key))?.message === message();
  }

  /** Another tab may hold the session of somebody else. */
  private ownKey(key: string): string {
    return `${untracked(this.shared.userData)?.userId} ${key}`;
  }
}

function hasContent({ files, message }: RoomDraft): boolean {
  return files().length > 0 || !isBlankMessage(message());
}
