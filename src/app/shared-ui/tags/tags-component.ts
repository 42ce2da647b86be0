/*
 * Splits the tags of a thread or message into chips and a hidden rest, opens the sheet for that
 * rest, and handles removal for both. `acceptTags` first drops repeated tags, then the limit cuts
 * the list in two. The sheet gets this component as its owner, so its chips lead to the same
 * `canRemove` and `removeTagsFromMessage`. The list itself is not changed here: the host hears of
 * a removed id and passes in new tags.
 */
import { Component, DestroyRef, computed, inject, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { pricetagsOutline } from 'ionicons/icons';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ChatTag, ShownTag, acceptTags, isRemovable } from './chat-tag';
import { TagChipComponent } from './tag-chip-component';
import { TagRemoval, TaggedPlace } from './tag-removal';
import { TagSheetComponent, TagSheetOwner } from './tag-sheet-component';

/**
 * The tags of a thread or of one message: a few as chips, the rest in a sheet. The host keeps the
 * list, and takes out of it what `removeMessageTags` reports.
 */
@Component({
  selector: 'app-tags',
  imports: [IonIcon, TagChipComponent, TranslatePipe],
  templateUrl: './tags-component.html',
  styleUrl: './tags-component.scss',
})
export class TagsComponent implements TagSheetOwner {
  readonly tags = input<readonly ChatTag[] | null | undefined>([]);
  /** How many chips; with 0 there is only the button of the sheet. */
  readonly maxAllowedTags = input(1);
  readonly isThread = input(true);
  readonly chatRoomId = input<TaggedPlace['chatRoomId']>();
  readonly messageId = input<TaggedPlace['messageId']>();
  readonly hideDelete = input(false);

  /** The id of a tag that the server has removed. */
  readonly removeMessageTags = output<ChatTag['id']>();
  /**
   * True as soon as opening starts, false when the sheet begins to close or could not be opened.
   */
  readonly emitTagOpenStatus = output<boolean>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly modals = inject(Modals);
  private readonly removal = inject(TagRemoval);
  /**
   * Set only while a sheet is being shown, so that a removal or the end of this component can
   * close it.
   */
  private sheet?: HTMLIonModalElement;

  /**
   * Both slices below come from this one list, so a tag is never in both or in neither: three tags
   * with a limit of 1 give one chip and two hidden tags.
   */
  private readonly accepted = computed(() => acceptTags(this.tags() ?? []));
  protected readonly displayTags = computed(() => this.accepted().slice(0, this.maxAllowedTags()));
  readonly hiddenTags = computed(() => this.accepted().slice(this.maxAllowedTags()));
  protected readonly isTagListOpened = signal(false);

  constructor() {
    addIcons({ pricetagsOutline });
    this.destroyRef.onDestroy(() => void this.sheet?.dismiss());
  }

  canRemove(tag: ShownTag): boolean {
    return !this.hideDelete() && isRemovable(tag, this.isThread());
  }

  async removeTagsFromMessage(tag: ShownTag): Promise<void> {
    // Read before the question is asked, so inputs that change meanwhile cannot direct the removal
    // elsewhere.
    const place = { chatRoomId: this.chatRoomId(), messageId: this.messageId() };
    // The component may be gone by the time the server answers, and an output must not emit after
    // that.
    if (!(await this.removal.remove(tag, place)) || this.destroyRef.destroyed) return;
    void this.sheet?.dismiss();
    this.removeMessageTags.emit(tag.id);
  }

  protected readonly openSheet = oneAtATime(async () => {
    this.toggleTagList(true);
    try {
      this.sheet = await this.modals.create({
        component: TagSheetComponent,
        componentProps: { owner: this },
        mode: 'ios',
        breakpoints: [0, 0.4, 0.6, 0.8],
        initialBreakpoint: 0.4,
        expandToScroll: false,
        handleBehavior: 'cycle',
        label: 'BUTTONS.TAGS',
      });
      // Listening starts before the sheet is presented, so a dismissal during the opening is not
      // missed.
      const closed = this.sheet.onWillDismiss();
      await this.sheet.present();
      await closed;
    } finally {
      // Runs after a failed opening too, so the host does not go on believing that the sheet is
      // open.
      this.sheet = undefined;
      this.toggleTagList(false);
    }
  });

  private toggleTagList(isOpen: boolean): void {
    this.isTagListOpened.set(isOpen);
    // Destroying the component dismisses the sheet, which brings control here when the output can
    // no longer emit.
    if (!this.destroyRef.destroyed) this.emitTagOpenStatus.emit(isOpen);
  }
}
