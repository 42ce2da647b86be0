/*
 * Searches tags by keyword, lets the user pick among the hits in a dialog and writes the result to
 * `selectedTags`. Control runs from `search` through the client to `userTagsModal`, which joins
 * the hits with the tags chosen before. Each new value of `selectedTags` also resets the keyword
 * and the error, so the methods that set it don't clear them. Searches and completed choices are
 * tracked as activities.
 */
import { Component, inject, input, linkedSignal, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close, refresh, search } from 'ionicons/icons';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { mergeSelectedData } from '../../core/helpers/merge-selected';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { UserTag, UserTagRow, UserTagsClient } from '../../patients';
import { AdvancedSelect } from '../../shared-ui/advanced-select/advanced-select';
import { FieldComponent } from '../../shared-ui/field/field-component';

/** Searches the tags of one user group. Chosen tags stay chosen from one search to the next. */
@Component({
  selector: 'app-user-tags',
  imports: [FieldComponent, IonIcon, TranslatePipe],
  templateUrl: './user-tags-component.html',
  styleUrl: './user-tags-component.scss',
})
export class UserTagsComponent {
  readonly userGroup = input.required<number>();
  /** The form's own value, so that what shows is what is sent. */
  readonly selectedTags = model.required<UserTag[]>();

  private readonly client = inject(UserTagsClient);
  private readonly select = inject(AdvancedSelect);
  private readonly failures = inject(Failures);
  private readonly activities = inject(ActivityService);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /** Each new choice, the form's reset included, ends the search. */
  protected readonly keyWord = linkedSignal({ source: this.selectedTags, computation: () => '' });
  /**
   * Set after an answered search, and back to false as soon as the tags change.
   */
  protected readonly showError = linkedSignal({
    source: this.selectedTags,
    computation: () => false,
  });

  protected readonly search = oneAtATime(async () => {
    // Read once, before the request, so that the tracked keyword is the requested one even if the
    // user types on.
    const keyWord = this.keyWord();
    if (!keyWord) return;
    this.track(ActivityNames.searchTag, ActivityNames.searchTagDes, { keyWord });
    const rows = await this.failures.answerOf(this.client.getUserTags(keyWord, this.userGroup()));
    // No answer differs from an empty one: only an empty list shows the error, while here the
    // earlier state stays.
    if (!rows) return;
    this.showError.set(rows.length === 0);
    if (rows.length > 0) await this.userTagsModal(rows);
  });

  constructor() {
    addIcons({ close, refresh, search });
  }

  protected searchOnEnter(event: Event): void {
    event.preventDefault(); // It would send the form around this field.
    void this.search();
  }

  /**
   * Goes by position in the list, not by tag id.
   */
  protected removeTag(index: number): void {
    this.selectedTags.update((tags) => tags.filter((_tag, position) => position !== index));
  }

  protected reset(): void {
    this.selectedTags.set([]);
  }

  private async userTagsModal(rows: readonly UserTagRow[]): Promise<void> {
    const chosen = this.selectedTags();
    const options = await this.select.choose({
      options: mergeSelectedData(
        chosen.map(({ tagId }) => ({ id: tagId })),
        rows.map(({ id, tag_name }) => ({ id: Number(id), name: tag_name })),
      ),
      headerTitle: this.texts.translate('TITLES.USER_TAG_SEARCH_RESULTS'),
      buttons: { selectAll: true, clearAll: true, done: true },
    });
    // Without a result the tags aren't set, so the keyword stays for another try.
    if (!options) return;
    // The dialog decides about each tag it returns, and chosen tags that it doesn't return are
    // kept. With tags 1 and 2 chosen, and options 2 unselected and 3 selected, the result is 1 and
    // 3. Ids are turned into numbers, or the strict comparison could miss a match and list a tag
    // twice.
    const tags = [
      ...chosen.filter(({ tagId }) => !options.some(({ id }) => Number(id) === tagId)),
      ...options
        .filter(({ selected }) => selected)
        .map(({ id, name = '' }) => ({ tagId: Number(id), tagName: name })),
    ];
    this.selectedTags.set(tags);
    this.track(ActivityNames.userTagSelect, ActivityNames.userTagSelectDes, { tags });
  }

  /**
   * The given values are spread after the display name, which is undefined while there is no user
   * data.
   */
  private track(name: string, desConstant: string, values: object): void {
    const data = { displayName: this.shared.userData()?.displayName, ...values };
    this.activities.trackActivity({
      type: ActivityNames.userCenter,
      name,
      des: { data, desConstant },
    });
  }
}
