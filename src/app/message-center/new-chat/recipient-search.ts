/*
 * Supplies the rows from which a new chat's recipients are picked, whichever tab is open. `open`
 * stores the tab and a possible fixed staff list, then restarts the search, which calls back into
 * `fetchGroups` or `fetchUsers` for its pages. Both turn server rows into `RecipientOption`s, so
 * the sheet can show people and message groups alike. The fetches read the tab, staff list and
 * sites at the time of the call, hence `open` must set them before it restarts.
 */
import { Injectable, inject, signal } from '@angular/core';
import { Observable, map, of } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ChatWithType } from '../../core/constants/chat-enumerations';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import { UserRow } from '../../core/people/user-row';
import { UserSearch } from '../../core/people/user-search';
import { UserService } from '../../core/people/user-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import { Page } from '../../shared-ui/paged-list/paged-list';
import { PeoplePage, PeopleSearch } from '../people-search/people-search';
import { ChatTab } from './chat-choice';
import { NewChatClient } from './new-chat-client';
import { MessageGroupRow } from './new-chat.records';
import { getLabelText } from './row-labels';

/** A row of the selection sheet: a person or a message group. */
export interface RecipientOption {
  /** A caregiver has a row for each patient, with the patient's id after "--". */
  id: Id;
  label: string;
  /**
   * Either `user` or `group` is set, never both. The sheet takes a row without a user for a
   * message group.
   */
  user?: UserRow;
  group?: MessageGroupRow;
  /** Nothing would reach them, or anybody who acts for them. */
  isDisabled?: boolean;
  isScheduled?: boolean;
}

const { PATIENT, STAFF, PARTNER, MESSAGE_GROUP, PATIENT_GROUP } = ChatWithType;

/** The list of the new-chat modal's open tab. It outlives the sheet that shows it. */
@Injectable()
export class RecipientSearch {
  private readonly client = inject(NewChatClient);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly users = inject(UserSearch);
  private readonly userService = inject(UserService);

  /**
   * Written by `open` alone; others see the read-only `tab`.
   */
  private readonly activeTab = signal<ChatTab>(PATIENT);
  private staffList: readonly UserRow[] = [];

  readonly tab = this.activeTab.asReadonly();
  readonly search = new PeopleSearch<RecipientOption>({
    // The tab is looked up at each page, so this one search serves all tabs and needs no
    // rebuilding.
    fetchPage: (page) =>
      this.tab() === MESSAGE_GROUP ? this.fetchGroups(page) : this.fetchUsers(page),
    idOf: ({ id }) => id,
    needsText: true,
    activityDescription: ActivityNames.searchUserChatDes,
  });

  /** @param staffList whom a patient may write to; it stands in for every search */
  open(tab: ChatTab, staffList: readonly UserRow[]): void {
    this.activeTab.set(tab);
    this.staffList = staffList;
    // Colleagues are looked for at other sites than patients.
    this.search.presetSites(undefined);
    // Has to stay last, since a fetch it sets off reads the tab, the staff list and the sites set
    // above.
    this.search.restart();
  }

  private get isMultiSite(): boolean {
    return this.settings.isEnableConfig(ConfigKeys.enableMultiSite);
  }

  private fetchGroups({ pageCount, searchKeyword }: PeoplePage): Observable<RecipientOption[]> {
    // Sites narrow the list only if the tenant has several and at least one is chosen. An empty
    // selection becomes undefined and so is not sent.
    const sites = this.search.siteIds();
    const siteIds = this.isMultiSite && sites?.length ? sites : undefined;
    // `pageCount` is the number of pages already loaded while the server counts from 1, so the
    // first request asks for 0 + 1 = 1.
    return this.client.getMessageGroups(pageCount + 1, searchKeyword, siteIds).pipe(
      map(({ success, data }) => {
        // Thrown so that a refusal arrives as an error and does not pass for an empty list. A
        // reply without `success` counts as refused too.
        if (!success) throw new Error('The list of message groups was refused.');
        return (data?.messageGroups ?? []).map((group) => ({
          id: group.groupId,
          label: group.groupName,
          group,
        }));
      }),
    );
  }

  private fetchUsers(page: PeoplePage): Observable<Page<RecipientOption>> {
    // Kept for the rows that arrive later: they are labelled for the tab that asked for them, even
    // if another has been opened since.
    const tab = this.tab();
    const options = (rows: readonly UserRow[] | null) =>
      (rows ?? []).map((row) => this.toOption(row, tab));
    // The given staff come as one page marked as the last, whatever the search text, and the
    // server is not asked.
    if (this.staffList.length > 0) return of({ rows: options(this.staffList), isLast: true });
    const isPdg = tab === PATIENT_GROUP;
    // Staff are asked for by exclusion: the patient role goes along with `excludeRoleId` set. A
    // discussion group is about a patient, so its tab searches as the patient tab does. The
    // conditional parts stand after `...page` so that the default site overrides any sites the
    // page brings along.
    const query = {
      ...page,
      excludeRoleId: tab === STAFF,
      excludeLogginedUser: this.shared.userData()?.userId,
      roleId: tab === PARTNER ? AppConstants.roleId.partner : AppConstants.roleId.patient,
      optionShow: isPdg ? PATIENT : tab,
      crossSiteOptions: tab === STAFF,
      ...(!this.isMultiSite && { siteIds: AppConstants.defaultSiteId }),
      ...(isPdg && !this.settings.isMultiAdmissionsEnabled && { includePDGInfo: true }),
    };
    // The service may answer null, which `options` turns into an empty page.
    return this.users
      .fetchUsers(query, false, isPdg)
      .pipe(map((rows) => ({ rows: options(rows) })));
  }

  private toOption(user: UserRow, tab: ChatTab): RecipientOption {
    const context = {
      tenantId: this.shared.userData()?.tenantId,
      isMultiSite: this.isMultiSite,
      mrn: this.texts.translate('GENERAL.MRN'),
    };
    const { caregiver_userid: patientId } = user;
    // Alternate contacts make up for a person who cannot be contacted directly.
    const isReachable =
      this.userService.isUserContactable(user) || isPresent(user.alternateContacts);
    // Caregiver 61 of patient 62 gets "61--62". With the bare user id, the same caregiver's rows
    // for two patients would share one identity.
    return {
      id: isPresent(patientId) ? `${user.userId}--${patientId}` : user.userId,
      label: getLabelText(user, tab, context),
      user,
      // A discussion group is about the patient, who need not be reached.
      isDisabled: tab !== PATIENT_GROUP && !isReachable,
      isScheduled: isTrueValue(user['isScheduled']),
    };
  }
}
