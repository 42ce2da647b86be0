import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ApiEndpoints } from '../constants/api-endpoints';
import { AppConstants } from '../constants/app-constants';
import { ConfigKeys } from '../constants/config-keys';
import { comesOnScroll } from '../http/awaited';
import { QueryParams } from '../http/http-request-options';
import { HttpService } from '../http/http-service';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { accessSecurityFields } from './access-security';
import { UserRow } from './user-row';

/** What differs from the first page of everybody who is no patient. */
export interface UserQuery {
  roleId?: number;
  /** Everybody but the people of `roleId`. */
  excludeRoleId?: boolean;
  /** The id of a user to leave out. */
  excludeLogginedUser?: number | string;
  /** From 0 on. */
  pageCount?: number;
  searchKeyword?: string;
  /** Ids joined by commas; "0" stands for all. */
  siteIds?: string;
  /** One of `AppConstants.userTypes`, or "patient". */
  optionShow?: string;
  /** Colleagues of other sites too. */
  crossSiteOptions?: boolean;
  /** Each patient's discussion group comes along. */
  includePDGInfo?: boolean;
}

/** Finds people to write to, to invite or to forward to. */
@Service()
export class UserSearch {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  /** A full page has `usersPerPage` rows. */
  fetchUsers(
    query: UserQuery = {},
    loader = true,
    needVirtualPatients = false,
  ): Observable<UserRow[]> {
    const user = this.shared.userData();
    const extraParams: QueryParams = {
      roleId: AppConstants.roleId.patient,
      status: AppConstants.notRejected,
      excludeRoleId: true,
      needVirtualPatients:
        needVirtualPatients || this.tenant.isEnableConfig(ConfigKeys.enableApplessVideoChat),
      siteIds: AppConstants.defaultSiteId,
      userGroup: user?.group,
      isFromChat: 1,
      pageCount: AppConstants.defaultPageCount,
      searchKeyword: '',
      nursingAgencies: String(user?.nursing_agencies ?? ''),
      ...query,
      ...accessSecurityFields(user),
    };
    const endpoint = ApiEndpoints.getUsersByTenantRole;
    const context = extraParams['pageCount'] ? comesOnScroll : undefined;
    return this.http
      .doGet<UserRow[] | null>({ endpoint, extraParams, loader, context })
      .pipe(map((rows) => rows ?? []));
  }
}
