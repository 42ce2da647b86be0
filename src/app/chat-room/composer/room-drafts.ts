import {
  DOCUMENT,
  Service,
  WritableSignal,
  computed,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { plainLines } from '../../core/helpers/plain-text';
import { LostMembership } from '../../core/inbox/lost-membership';
import { SharedService } from '../../core/state/shared-service';
import {
  type KeptDraft,
  changeInOtherTab,
  keepDraft,
  readKeptDraft,
} from '../../core/unsent/drafts';
import { UnsavedInput } from '../../core/unsent/unsaved-input';
import type { AttachmentPreview } from '../attachments/attached-files';
import { isBlankMessage } from './composer-markup';

const nothing: KeptDraft = { message: '', priority: MessagePriority.NORMAL };

/** What has been written and chosen for a room's next message. */
class RoomDraft {
  private readonly written: WritableSignal<KeptDraft>;
  /** The markup of the box, with its quotes. */
  readonly message = computed(() => this.written().message);
  readonly priority = computed(() => this.written().priority);
  /** In the order of choice. They are in this tab alone. */
  readonly files = signal<readonly AttachmentPreview[]>([]);

  constructor(
    kept: KeptDraft | undefined,
    private readonly keep: (draft: KeptDraft) => void,
  ) {
    this.written = signal(kept ?? nothing);
  }

  /** Whatever the user does here is kept at once, where her other tabs find it. */
  write(change: Partial<KeptDraft>): void {
    this.written.update((written) => ({ ...written, ...change }));
    this.keep(untracked(this.written));
  }

  /** What is kept already, and must not be written back: by then another tab may have changed it. */
  take(kept: KeptDraft | undefined): void {
    this.written.set(kept ?? nothing);
  }

  hasContent(): boolean {
    return this.files().length > 0 || !isBlankMessage(this.message());
  }
}

/**
 * Each room's draft outlasts its page, and ends with the session. All but its files survives a reload,
 * and is the same in all tabs.
 */
@Service()
export class RoomDrafts {
  private readonly shared = inject(SharedService);

  private readonly drafts = new Map<string, RoomDraft>();

  constructor() {
    this.shared.onSessionEnd(() => this.drafts.clear());
    const unsaved = inject(UnsavedInput);
    unsaved.holdAtReload(() =>
      [...this.drafts].some(([key, draft]) => draft.files().length > 0 || !this.isKept(key, draft)),
    );
    // Also what is kept: a sign-out in another tab may have emptied the store already, or not yet.
    unsaved.holdAtSignOut(() => [...this.drafts.values()].some((draft) => draft.hasContent()));
    inject(LostMembership).holders.add({
      unsentIn: (roomId) =>
        this.draftsOf(roomId).map(({ message, files }) => ({
          text: plainLines(message()),
          files: Promise.resolve(files().map(({ file }) => file)),
        })),
      forget: (roomId) =>
        this.draftsOf(roomId).forEach((draft) => {
          draft.write(nothing);
          draft.files.set([]);
        }),
    });
    this.followOtherTabs(inject(DOCUMENT).defaultView!);
  }

  /** A visit's chat shows the same room, but its box takes plain text only. */
  of(roomId: number, place: 'room' | 'visit' = 'room'): RoomDraft {
    const key = `${place} ${roomId}`;
    return this.drafts.get(key) ?? this.takeUp(key);
  }

  private takeUp(key: string): RoomDraft {
    const draft = new RoomDraft(readKeptDraft(this.userId(), key), ({ message, priority }) => {
      // The page of a session that has ended stays in view until the next one has slid in.
      if (this.drafts.get(key) !== draft) return;
      const isBlank = isBlankMessage(message);
      const kept = { message: isBlank ? '' : message, priority };
      keepDraft(this.userId(), key, isBlank && priority === nothing.priority ? undefined : kept);
    });
    this.drafts.set(key, draft);
    return draft;
  }

  private followOtherTabs(window: Window): void {
    window.addEventListener('storage', (event) => {
      for (const [key, draft] of this.drafts) {
        const change = changeInOtherTab(event, this.userId(), key);
        if (change) draft.take(change.draft);
      }
    });
    // A page that the browser has kept for Back and Forward has heard of nothing meanwhile.
    window.addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      for (const [key, draft] of this.drafts) draft.take(readKeptDraft(this.userId(), key));
    });
  }

  private draftsOf(roomId: number): RoomDraft[] {
    return [this.of(roomId), this.of(roomId, 'visit')].filter((draft) => draft.hasContent());
  }

  private isKept(key: string, { message }: RoomDraft): boolean {
    return isBlankMessage(message()) || readKeptDraft(this.userId(), key)?.message === message();
  }

  private userId() {
    return untracked(this.shared.userData)?.userId;
  }
}
