/*
 * Lists the tags that its owner could not show, thread tags before message tags, each as a chip.
 * The sheet keeps no tags itself: it reads them from the owner and hands a tap on remove back to
 * it. `TagsComponent` is such an owner and passes itself in when it opens the sheet.
 */
import { Component, computed, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ShownTag, isThreadLevel } from './chat-tag';
import { TagChipComponent } from './tag-chip-component';

/** Whose tags the sheet shows. It follows them: tags may change while it is open. */
export interface TagSheetOwner {
  /**
   * Has to read signals, or the groups would not be computed again when the tags change.
   */
  hiddenTags(): readonly ShownTag[];
  canRemove(tag: ShownTag): boolean;
  /**
   * The sheet does not wait for the result; closing it afterwards is up to the owner.
   */
  removeTagsFromMessage(tag: ShownTag): unknown;
}

/** The tags that found no room in their row. */
@Component({
  selector: 'app-tag-sheet',
  imports: [IonContent, TagChipComponent, TranslatePipe],
  template: `
    <ion-content>
      @for (group of groups(); track group.heading) {
        <h2>{{ group.heading | translate }}</h2>
        <div>
          @for (tag of group.tags; track $index) {
            <app-tag-chip
              [tag]="tag"
              [removable]="owner().canRemove(tag)"
              (remove)="owner().removeTagsFromMessage(tag)"
            />
          }
        </div>
      }
    </ion-content>
  `,
  styles: `
    ion-content {
      --background: var(--vorabel-card);
      --padding-top: 8px;
      --padding-start: 20px;
      --padding-end: 20px;
    }
    h2 {
      margin: 20px 0 12px;
      font-size: 1rem;
      font-weight: 600;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      gap: 12px;
    }
    app-tag-chip {
      min-height: 32px;
      font-size: 0.875rem;
    }
  `,
})
export class TagSheetComponent {
  readonly owner = input.required<TagSheetOwner>();

  /**
   * A group without tags is dropped together with its heading. Two hidden thread tags and no
   * message tag give one group of two.
   */
  protected readonly groups = computed(() => {
    const tags = this.owner().hiddenTags();
    return [
      { heading: 'LABELS.THREAD', tags: tags.filter(isThreadLevel) },
      { heading: 'LABELS.MESSAGE', tags: tags.filter((tag) => !isThreadLevel(tag)) },
    ].filter((group) => group.tags.length > 0);
  });
}
