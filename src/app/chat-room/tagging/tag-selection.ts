import { Injectable, computed, inject, signal } from '@angular/core';
import { Questions } from '../../core/ui/questions';
import type { TagModalHistory } from '../../message-center';
import { isDeleted, isMessageSending } from '../chat-message';
import type { ChatMessage } from '../chat-records';
import { RoomHistory } from '../history/room-history';

/** Neither a deleted message nor one that the server doesn't know yet takes a tag. */
export function canBeTagged(row: ChatMessage): boolean {
  return !isDeleted(row) && !isMessageSending(row.id);
}

/** The mode in which the user ticks several messages to tag them at once. */
@Injectable()
export class TagSelection {
  private readonly questions = inject(Questions);
  private readonly history = inject(RoomHistory);

  private readonly ids = signal<ReadonlySet<string>>(new Set());
  private readonly kept = signal<TagModalHistory | undefined>(undefined);

  /** What the tag modal held when it was left to tick messages. */
  readonly tagHistory = this.kept.asReadonly();
  readonly multiTagSelectionIsActive = computed(() => !!this.kept());
  /** Only rows that are shown: a filter may have hidden others since they were ticked. */
  readonly checkedMessages = computed(() =>
    (this.history.chatMessages() ?? []).filter((row) => this.isChecked(row) && canBeTagged(row)),
  );
  readonly getSelectedTagCount = computed(() => this.checkedMessages().length);

  start(history: TagModalHistory, first?: ChatMessage): void {
    this.kept.set(history);
    if (first) this.ids.set(new Set([first.id]));
  }

  isChecked({ id }: ChatMessage): boolean {
    return this.ids().has(id);
  }

  toggle({ id }: ChatMessage): void {
    const ids = new Set(this.ids());
    if (!ids.delete(id)) ids.add(id);
    this.ids.set(ids);
  }

  cancelMultiTag(): void {
    this.kept.set(undefined);
    this.ids.set(new Set());
  }

  async clearTagMessageConfirm(): Promise<void> {
    const question = {
      message: 'MESSAGES.REMOVE_MESSAGE_TAG_CONFIRM',
      deed: 'BUTTONS.STOP_SELECTING',
    };
    if (await this.questions.ask(question)) this.cancelMultiTag();
  }
}
