import { computed, signal } from '@angular/core';
import type { AdmissionRecord } from '../../../core/people/admission-choice';
import type { ChosenRecipient } from '../../../shared-ui/accordion-chips/accordion-chips-component';
import type { ContactEntry, RecipientEntry } from './recipient-entries';

/** A chosen row with all that was chosen for it, so that it outlasts the search that found it. */
export interface Chosen {
  /** As the send list has it. */
  id: string;
  entry: RecipientEntry;
  contact?: ContactEntry;
  admission?: AdmissionRecord;
}

export interface RecipientChip extends ChosenRecipient {
  id: string;
}

/** Who is ticked in the chooser. Ticks, chips and the send list all come from here. */
export class RecipientSelection {
  /** In the order of the taps. */
  private readonly chosen = signal<readonly Chosen[]>([]);

  readonly isEmpty = computed(() => this.chosen().length === 0);
  readonly chips = computed<RecipientChip[]>(() =>
    this.chosen().map(({ id, entry, contact }) => ({
      id,
      displayName: (contact ?? entry).displayName,
      isUserTag: !entry.row,
      isAlternateContact: !!contact,
    })),
  );

  isTicked(id: string): boolean {
    return !!this.find(id);
  }

  /** What the tap has added, if anything. */
  toggle(entry: RecipientEntry, contact?: ContactEntry): Chosen | undefined {
    const { id } = contact ?? entry;
    if (this.isTicked(id)) {
      this.remove(id);
      return undefined;
    }
    const added = { id, entry, contact };
    this.chosen.update((all) => [...all, added]);
    return added;
  }

  setAdmission(id: string, admission: AdmissionRecord): void {
    this.chosen.update((all) => all.map((one) => (one.id === id ? { ...one, admission } : one)));
  }

  remove(id: string): void {
    this.chosen.update((all) => all.filter((one) => one.id !== id));
  }

  clearAll(): void {
    this.chosen.set([]);
  }

  /** The ticked rows in the list's order, then contacts and the rows of earlier searches. */
  sendList(listed: readonly RecipientEntry[]): Chosen[] {
    const ticked = listed.flatMap(({ id }) => this.find(id) ?? []);
    return [...new Set([...ticked, ...this.chosen()])];
  }

  private find(id: string): Chosen | undefined {
    return this.chosen().find((one) => one.id === id);
  }
}
