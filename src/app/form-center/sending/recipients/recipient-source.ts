/*
 * Fetches one page of rows for the recipient chooser and turns them into entries that can be
 * tapped. The request decides which search runs: patients whom a form can be about, or users who
 * can get it. A second request for user tags may run beside it, and the page comes out when both
 * have answered, tags first. A failed search for people fails the page, while a failed request for
 * tags only leaves them out. Nothing is kept between pages.
 */
import { Service, inject } from '@angular/core';
import { Observable, catchError, forkJoin, map, of, tap } from 'rxjs';
import { ApiEndpoints } from '../../../core/constants/api-endpoints';
import { AppConstants } from '../../../core/constants/app-constants';
import { ConfigKeys } from '../../../core/constants/config-keys';
import { storageKeys } from '../../../core/constants/storage-keys';
import { isPresent } from '../../../core/helpers/blank';
import { HttpService } from '../../../core/http/http-service';
import { logError } from '../../../core/http/log-error';
import { TaggedUserSearch } from '../../../core/people/tagged-user-search';
import type { UserRow } from '../../../core/people/user-row';
import { UserService } from '../../../core/people/user-service';
import { SharedService } from '../../../core/state/shared-service';
import { TenantSettings } from '../../../core/state/tenant-settings';
import { getLocalItem } from '../../../core/storage/web-storage';
import { TextService } from '../../../core/ui/text-service';
import type { Page } from '../../../shared-ui/paged-list/paged-list';
import { readSiteList } from '../../../shared-ui/sites/site-choice';
import type { FormRecipientRow } from '../form-view-data';
import { type ChooserRequest, chooserMode } from './chooser-request';
import {
  type EntryContext,
  type FormTagRow,
  type RecipientEntry,
  patientEntry,
  tagEntry,
  userEntry,
} from './recipient-entries';

export interface RecipientQuery {
  searchKeyword: string;
  /** Of the site filter. */
  siteIds: readonly number[];
}

interface PageQuery {
  searchKeyword: string;
  siteIds: string;
  pageCount: number;
}

/** The rows of the recipient chooser. */
@Service()
export class RecipientSource {
  private readonly http = inject(HttpService);
  private readonly search = inject(TaggedUserSearch);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly users = inject(UserService);

  fetchPage(
    request: ChooserRequest,
    { searchKeyword, siteIds }: RecipientQuery,
    pageCount: number,
  ): Observable<Page<RecipientEntry>> {
    const query = { searchKeyword, pageCount, siteIds: sitesOf(request, siteIds) };
    const { listsPatients } = chooserMode(request);
    const people: Observable<UserRow[]> = listsPatients
      ? this.search.getAssociatedPatientsByTagId({ ...query, tagId: request.tagId })
      : this.findUsers(request, query);
    // A patient entry is never marked as out of reach and has no contacts; a user entry can have
    // both.
    const entryOf = listsPatients ? patientEntry : userEntry;
    const context: EntryContext = {
      texts: this.texts,
      canGetForm: this.users.canGetForm,
      showsSite:
        !!request.associatedPatient && this.settings.isEnableConfig(ConfigKeys.enableMultiSite),
    };

    // forkJoin emits once, after both sides have completed, and needs a value from each. That is
    // why findTags answers with an empty list, not with nothing, when there are no tags to ask
    // for.
    return forkJoin([this.findTags(request, query), people]).pipe(
      map(([tags, rows]) => {
        // A refusal comes as a record with a status.
        if (!Array.isArray(rows)) throw new Error('The search for recipients was refused.');
        // Tags don't count towards isLast, as only the people come in pages. With a limit of 20,
        // say, 3 tags and 20 people mean that another page may follow, and 3 tags and 19 people
        // that none does.
        return {
          rows: [
            ...tags.map((tag) => tagEntry(tag, context)),
            ...rows.map((row) => entryOf(row as FormRecipientRow, context)),
          ],
          isLast: rows.length < AppConstants.defaultLimit,
        };
      }),
      tap({ error: logError }),
    );
  }

  /**
   * The two spreads add their key only when the setting is on; otherwise the search gets no such
   * key at all.
   */
  private findUsers({ tagId, admissionId }: ChooserRequest, query: PageQuery) {
    const user = this.shared.userData();
    return this.search.getUsersByTenantRoleWithTagId({
      ...query,
      isTenantRoles: true,
      roleId: user?.roleId,
      tagsId: tagId,
      formRecipients: AppConstants.formRecipients,
      nursingAgencies: String(user?.nursing_agencies ?? ''),
      reoleSearchNeeded: false,
      status: AppConstants.notRejected,
      ...(this.settings.isMultiAdmissionsEnabled && { admissionId }),
      ...(this.settings.isEnableConfig(ConfigKeys.enableApplessModel) && {
        needVirtualPatients: true,
      }),
    });
  }

  /** A group has no admission. The people are listed even when the groups can't be. */
  private findTags(
    { tagId, formFacing }: ChooserRequest,
    { searchKeyword, pageCount }: PageQuery,
  ): Observable<FormTagRow[]> {
    // Tags belong to the first page alone, or they would come again with each page that is
    // scrolled in.
    const hasTags =
      pageCount === AppConstants.defaultPageCount &&
      isPresent(tagId) &&
      formFacing === AppConstants.patientValue &&
      !this.settings.isMultiAdmissionsEnabled;
    if (!hasTags) return of([]);
    return this.http
      .doPost<FormTagRow[] | null>({
        endpoint: ApiEndpoints.getTagDetails,
        contentType: 'form',
        payload: {},
        extraParams: { tagId, searchKeyword },
      })
      .pipe(
        map((tags) => tags ?? []),
        catchError((error: unknown) => {
          logError(error);
          return of([]);
        }),
      );
  }
}

/** A patient's practitioners are those of the patient's site. */
function sitesOf(request: ChooserRequest, filtered: readonly number[]): string {
  // The patient's own sites win, then the filter, then the stored choice. An id of 0 alone doesn't
  // count as filtered: [0] falls back to the stored sites, while [0, 4] goes out whole as "0,4".
  const patient = request.selectedAssociatedPatient;
  const usual = () => readSiteList(getLocalItem(storageKeys.selectedSites));
  const sites = patient
    ? (patient.siteId ?? patient['siteIds'])
    : filtered.some(Boolean)
      ? filtered
      : usual();
  // A missing value and an empty list both become an empty string here, and so the default site.
  return String(sites ?? '') || AppConstants.defaultSiteId;
}
