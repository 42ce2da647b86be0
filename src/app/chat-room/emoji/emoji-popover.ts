/*
 * Shows the emoji table by group, narrowed by a search term and headed by the recently used ones.
 * A choice goes out through the shared `emojiValueGet` stream, then into the recent list, which
 * feeds the shown groups again and is kept in local storage. Nothing here closes the popover or
 * touches a draft.
 */
import { Component, ElementRef, computed, inject, signal } from '@angular/core';
import emojiTable from 'unicode-emoji-json/data-by-group.json';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { parseJson } from '../../core/helpers/json';
import { SharedService } from '../../core/state/shared-service';
import { getLocalItem, isVirtualSession } from '../../core/storage/web-storage';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { EmojiEntry, searchEmoji, withRecent } from './emoji-choice';

const columns = 7;
/**
 * How far each key moves the focus among siblings in reading order: with 7 columns, ArrowDown goes
 * from index 3 to 10. The same `columns` sets the `--columns` style, so keyboard and layout agree.
 */
const steps: Readonly<Record<string, number | undefined>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -columns,
  ArrowDown: columns,
};

/** Offers emojis by group, and stays open for as many as the user wants. */
@Component({
  selector: 'app-emoji-popover',
  imports: [TranslatePipe],
  templateUrl: './emoji-popover.html',
  styleUrl: './emoji-popover.scss',
  host: { '[style.--columns]': 'columns' },
})
export class EmojiPopover {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  protected readonly columns = columns;
  protected readonly emojiFilter = AppConstants.emojiFilter;
  protected readonly searchTerm = signal('');
  protected readonly selectedFilterValue = signal('');
  private readonly recentEmojis = signal(readRecent());

  /**
   * The recent group comes first only while nothing is searched and something has been chosen, so
   * a search doesn't show the same emoji twice.
   */
  protected readonly groups = computed(() => {
    const found = searchEmoji(emojiTable, this.searchTerm());
    const emojis = this.recentEmojis();
    if (this.searchTerm() || emojis.length === 0) return found;
    return [{ name: this.texts.translate('LABELS.RECENTLY_USED'), emojis }, ...found];
  });

  protected chooseItem(entry: EmojiEntry): void {
    this.shared.emojiValueGet.next(entry);
    this.recentEmojis.update((recent) => withRecent(recent, entry));
    // In a virtual session the recent list lives only in the signal and goes with this component.
    if (isVirtualSession()) return;
    localStorage.setItem(storageKeys.recentEmojis, JSON.stringify(this.recentEmojis()));
  }

  protected goToEmoji({ name }: { name: string }): void {
    // Group names may hold spaces, which a quoted attribute selector takes and a plain `#id` would
    // not.
    this.host.querySelector(`[id="${name}"]`)?.parentElement?.scrollIntoView({ block: 'start' });
    this.selectedFilterValue.set(name);
  }

  /** Tab goes from group to group, the arrow keys through a group's hundreds of emojis. */
  protected move(event: KeyboardEvent): void {
    const step = steps[event.key];
    const from = event.target as HTMLElement;
    // Other keys, Tab among them, have no step and keep their usual effect.
    if (!step) return;
    event.preventDefault();
    const siblings = [...from.parentElement!.children] as HTMLElement[];
    // Past either end the index finds nothing, for instance 0 - 7, and the focus stays where it
    // is.
    siblings[siblings.indexOf(from) + step]?.focus();
  }
}

function readRecent(): readonly EmojiEntry[] {
  const stored = isVirtualSession()
    ? []
    : parseJson(getLocalItem(storageKeys.recentEmojis) ?? '[]');
  // Stored JSON that isn't an array counts as no recent choices; the entries themselves aren't
  // checked.
  return Array.isArray(stored) ? (stored as EmojiEntry[]) : [];
}
