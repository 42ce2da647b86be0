/*
 * Leads the user from the filter menu to a new value for one part of the message filter. The
 * method change opens the menu, then flips a switch at once or asks further in an action sheet or
 * a tag selection. It returns just the changed part, for the caller to merge, and undefined when
 * the user backs out. The filter it is given is never written to. The steps are public, so a page
 * with a menu of its own can use them singly.
 */
import { Service, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { catchError, firstValueFrom, of } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants, MessagePriority } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { mergeSelectedData } from '../../core/helpers/merge-selected';
import { Pages } from '../../core/helpers/pages';
import { HttpService } from '../../core/http/http-service';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { AdvancedSelect } from '../advanced-select/advanced-select';
import { FilterMenuComponent, FilterMenuChoice } from './filter-menu-component';
import { FilterMenuEntry, filterMenuEntries } from './filter-menu-entries';
import { FilterTag, MessageFilter } from './message-filter';

/**
 * One button of an action sheet: the text is a translation key, the value is what openSheet
 * returns.
 */
interface SheetChoice<Value = number> {
  text: string;
  value: Value;
}

const { flagTypes } = AppConstants;

/**
 * 0 stands for no filter by priority, so it is a real choice and must not be mistaken for a
 * cancelled sheet.
 */
const priorities: SheetChoice[] = [
  { text: 'OPTIONS.ALL_MESSAGES', value: 0 },
  { text: 'PRIORITIES.HIGH', value: MessagePriority.HIGH },
  { text: 'PRIORITIES.NORMAL', value: MessagePriority.NORMAL },
  { text: 'PRIORITIES.LOW', value: MessagePriority.LOW },
];
const flags: SheetChoice[] = [
  { text: 'OPTIONS.ALL_MESSAGES', value: flagTypes.noFlag },
  { text: 'OPTIONS.HIGH', value: flagTypes.high },
  { text: 'OPTIONS.MEDIUM', value: flagTypes.medium },
  { text: 'OPTIONS.LOW', value: flagTypes.low },
];

/** Asks by what messages are to be filtered. */
@Service()
export class MessageFilterChooser {
  private readonly http = inject(HttpService);
  private readonly modals = inject(Modals);
  private readonly pages = inject(Pages);
  private readonly permissions = inject(PermissionService);
  private readonly select = inject(AdvancedSelect);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly sheets = inject(ActionSheetController);
  private readonly texts = inject(TextService);

  /** The part of the filter that the user has chosen, also when it is as before. */
  async change(
    event: Event,
    filter: MessageFilter,
    flagColour: string,
  ): Promise<Partial<MessageFilter> | undefined> {
    // Decides which entries are offered: patients get no thread types, and patients and partners
    // get tags only if both the setting and the privilege allow tagging.
    const user = {
      isPatient: this.settings.loggedUserIsPatient(),
      isPartner: this.settings.loggedUserIsPartner(),
      canTag:
        this.settings.isEnableConfig(ConfigKeys.enableMessageTagging) &&
        this.permissions.userHasPermission(Privileges.tagMessage),
    };
    const entries = filterMenuEntries(filter, flagColour, user);
    const choice = await this.openMenu(event, entries, filter.threadTypes);
    // A dismissed menu has no choice and ends in the default branch, as does a name that this
    // filter has no part for, such as 'category'.
    switch (choice?.name) {
      case 'unread':
        return { unread: !filter.unread };
      case 'mentions':
        return { mentions: !filter.mentions };
      case 'priority': {
        const priority = await this.choosePriority(filter.priority);
        // Compared with undefined because 0 is falsy: going from high priority back to all
        // messages must return { priority: 0 }. The same holds for the flag below.
        return priority === undefined ? undefined : { priority };
      }
      case 'flag': {
        const flag = await this.chooseFlag(filter.flag);
        return flag === undefined ? undefined : { flag };
      }
      case 'tags': {
        const tags = await this.chooseTags(filter.tags);
        // An empty list passes this test, so clearing all tags returns { tags: [] } and removes
        // that filter.
        return tags && { tags };
      }
      case 'threadTypes':
        return { threadTypes: choice.threadTypes };
      default:
        return undefined;
    }
  }

  choosePriority(current: number): Promise<number | undefined> {
    return this.openSheet('TITLES.FILTER_MESSAGES_BY_PRIORITY', priorities, current);
  }

  chooseFlag(current: number): Promise<number | undefined> {
    return this.openSheet('TITLES.FILTER_MESSAGES_BY_FLAG', flags, current);
  }

  /**
   * Thread types may be left out by callers whose entries do not offer them.
   */
  openMenu(
    event: Event,
    entries: readonly FilterMenuEntry[],
    threadTypes: readonly number[] = [],
  ): Promise<FilterMenuChoice | undefined> {
    return this.modals.askInMenu<FilterMenuChoice>({
      component: FilterMenuComponent,
      componentProps: { entries, threadTypes },
      cssClass: 'message-filter-menu',
      label: 'LABELS.FILTER_MESSAGES',
      mode: 'ios',
      event,
    });
  }

  /**
   * Resolves with the value of the pressed button. Cancel carries no data, so it gives undefined,
   * and so does a tap beside the sheet. Values should therefore never be undefined themselves.
   */
  async openSheet<Value>(
    header: string,
    choices: readonly SheetChoice<Value>[],
    current: Value,
  ): Promise<Value | undefined> {
    const sheet = await this.sheets.create({
      header: this.texts.translate(header),
      mode: 'ios',
      cssClass: 'action-sheets-more-in-chat',
      buttons: [
        ...choices.map(({ text, value }) => ({
          text: this.texts.translate(text),
          data: value,
          ...(value === current && { role: 'selected' }),
        })),
        { text: this.texts.translate('BUTTONS.CANCEL'), role: 'cancel' },
      ],
    });
    await sheet.present();
    // Settles as the sheet starts to close, so the caller need not wait for the animation.
    return (await sheet.onWillDismiss<Value | undefined>()).data;
  }

  /**
   * Returns the full new selection, not the difference from the former one. Undefined means that
   * nothing was decided: the tags failed to load, the page was left or the selection was
   * cancelled.
   */
  async chooseTags(chosen: readonly FilterTag[]): Promise<FilterTag[] | undefined> {
    // Noted before the request, since afterwards `current` may already be the next page, and the
    // selection would open over that one.
    const page = this.pages.current;
    const tags = await this.loadTags();
    if (!tags || page.isLeft()) return undefined;
    const answer = await this.select.choose({
      options: mergeSelectedData(chosen, tags),
      showSearch: true,
      buttons: { selectAll: true, clearAll: true, done: true },
      headerTitle: this.texts.translate('TITLES.FILTER_THREAD_BY_TAGS'),
    });
    if (!answer) return undefined;
    // The answer is mapped back to the loaded records, which keeps their order and drops what the
    // selection added to them. A formerly chosen tag that is no longer loaded falls out. Ids are
    // compared strictly, so 3 and '3' would not match.
    const ids = new Set(answer.filter(({ selected }) => selected).map(({ id }) => id));
    return tags.filter(({ id }) => ids.has(id));
  }

  /** Nothing after a failure, of which the user was told already. */
  private loadTags(): Promise<FilterTag[] | undefined> {
    const request = this.http.doGet<FilterTag[]>({
      endpoint: ApiEndpoints.getAlltags,
      extraParams: { tag_type: 1, patientTenantId: this.shared.userData()?.tenantId },
    });
    // An empty list is still an answer and opens the selection; only a failure becomes undefined.
    return firstValueFrom(request.pipe(catchError(() => of(undefined))));
  }
}
