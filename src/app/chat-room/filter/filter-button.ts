/*
 * Shows by its icon and label whether the room's history is filtered, and leads the user through
 * changing that. A press opens a menu built from the current filter and the user's rights; the
 * entry picked there either opens a second chooser or, for mentions, flips the value at once.
 * Results end in `RoomHistory.setFilter`, and the icon follows because it is computed from the
 * history's filter.
 */
import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { filterCircle, filterCircleOutline } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { MessageFilterChooser } from '../../shared-ui/search-bar/message-filter-chooser';
import { HistoryFilter, isFiltered } from '../history/history-filter';
import { RoomHistory } from '../history/room-history';
import { RoomSwitches } from '../page/room-switches';
import { roomFilterEntries, withCategory } from './filter-rules';

/**
 * The sheet wants `text` where the constants say `name`.
 */
const categories = AppConstants.messageFilterOptions.map(({ name, value }) => ({
  text: name,
  value,
}));

/** Shows whether the room's messages are filtered, and asks by what they are to be. */
@Component({
  selector: 'app-filter-button',
  imports: [IonIcon, TranslatePipe],
  template: `
    <button
      type="button"
      aria-haspopup="dialog"
      [attr.aria-label]="
        (isFiltered() ? 'LABELS.FILTER_MESSAGES_ON' : 'LABELS.FILTER_MESSAGES') | translate
      "
      (click)="chooseFilter($event)"
    >
      <ion-icon
        [name]="isFiltered() ? 'filter-circle' : 'filter-circle-outline'"
        aria-hidden="true"
      />
    </button>
  `,
  styles: `
    @use 'control-styles' as control;

    button {
      @include control.icon-button;
    }
  `,
})
export class FilterButton {
  private readonly chooser = inject(MessageFilterChooser);
  private readonly common = inject(CommonService);
  private readonly history = inject(RoomHistory);
  private readonly switches = inject(RoomSwitches);

  protected readonly isFiltered = computed(() => isFiltered(this.history.filter()));

  constructor() {
    addIcons({ filterCircle, filterCircleOutline });
  }

  protected readonly chooseFilter = oneAtATime(async (event: Event) => {
    const { isPatient, isPartner, enableTagging, enableFlagging } = this.switches;
    // The switches for tagging and flagging are read at each press, so the menu follows their
    // present state.
    const user = {
      isPatient,
      isPartner,
      enableTagging: enableTagging(),
      enableFlagging: enableFlagging(),
    };
    // Taken before the menu opens: the entries, the values preset in the choosers and the flipped
    // mentions flag all rest on this one reading.
    const filter = this.history.filter();
    const choice = await this.chooser.openMenu(event, roomFilterEntries(filter, user));
    // Without a choice no case matches, and the filter stays as it is.
    switch (choice?.name) {
      case 'tags':
        return this.set('filteredTags', await this.chooser.chooseTags(filter.filteredTags));
      case 'priority':
        return this.set(
          'priorityFilterValue',
          await this.chooser.choosePriority(filter.priorityFilterValue),
        );
      case 'flag':
        return this.set('flagFilterValue', await this.chooser.chooseFlag(filter.flagFilterValue));
      case 'mentions':
        return this.set('showMentionMessages', !filter.showMentionMessages);
      case 'category':
        return this.messageTypeActionSheet(filter.filterOptions);
    }
  });

  private set<Part extends keyof HistoryFilter>(
    part: Part,
    chosen: HistoryFilter[Part] | undefined,
  ): void {
    // Only `undefined` means that nothing was chosen. 0, false and an empty list are real values
    // that switch a part of the filter off, so a plain truth test would make them impossible to
    // set.
    if (chosen !== undefined) this.history.setFilter({ [part]: chosen });
  }

  private async messageTypeActionSheet(current: string): Promise<void> {
    const chosen = await this.chooser.openSheet<string>(
      'LABELS.FILTER_BY_MESSAGE_TYPE',
      categories,
      current,
    );
    if (chosen !== undefined) this.changeChatFilter(chosen);
  }

  /**
   * A category can't go through `set`, since it may reset the other parts too. With tags chosen,
   * picking '0' drops them and shows the warning toast; picking '2' keeps them.
   */
  private changeChatFilter(category: string): void {
    const { filter, hasCleared } = withCategory(this.history.filter(), category);
    if (hasCleared)
      this.common.showToast({ message: 'MESSAGES.FILTER_SET_TO_ALL', color: 'warning' });
    // The whole filter is passed, not just the category, so that the cleared parts are overwritten
    // as well.
    this.history.setFilter(filter);
  }
}
