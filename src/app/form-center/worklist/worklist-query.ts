/*
 * Builds the request for one page of a worklist from the asker's rights and settings and the
 * chosen filter. `formWorklistQuery` makes the parameters common to all lists, and
 * `worklistRequest` picks the endpoint and adds or replaces what that endpoint needs. Nothing is
 * sent or stored here: the same input gives the same query, apart from the device's time zone.
 * Paging goes by `offset`, so a caller passes the number of rows it holds.
 */
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { type FilterDateRange } from '../../core/helpers/filter-date-range';
import type { QueryParams } from '../../core/http/http-request-options';
import type { UserData } from '../../core/state/user-data';
import { isDatedByUpdate, type FormType } from './worklist-tabs';

const { formTypes, orderData } = AppConstants;

export type FormWorklistQuery = QueryParams;

/** Who asks for a worklist. */
export interface WorklistAsker {
  user: Pick<
    UserData,
    'roleId' | 'group' | 'accessSecurityEnabled' | 'nursing_agencies' | 'mySites'
  >;
  isEnableConfig(key: string): boolean;
  userHasPermission(name: string): boolean;
}

export interface WorklistFilter {
  formType: FormType;
  searchText?: string;
  /** Of `getFilterDateRange`; all days without it. */
  period?: FilterDateRange;
  /** None means all of the user's sites. */
  siteIds?: readonly number[];
}

/** What every list of a user's forms asks for; `offset` counts the rows that it has already. */
export function formWorklistQuery(
  asker: WorklistAsker,
  { formType, searchText = '', period, siteIds = [] }: WorklistFilter,
  offset = 0,
  limit: number = AppConstants.offset,
): FormWorklistQuery {
  const { user } = asker;
  // Choosing no site means all of the user's own: with [3, 8] in `mySites` and an empty choice the
  // query gets '3,8'. A user without `mySites` gives an empty text.
  const sites = siteIds.length > 0 ? siteIds : (user.mySites ?? []).map(({ id }) => id);
  // At most one of the four tab flags is true. The two entries at the end are spread
  // conditionally, so their keys are absent when they do not apply: `nursingAgencies` without its
  // setting, and `siteIds` for patients.
  return {
    roleid: user.roleId,
    zone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    isForms: true,
    isPrivilege:
      asker.userHasPermission(Privileges.viewFormEntries) ||
      asker.userHasPermission(Privileges.manageTenants),
    limit,
    offset,
    searchText,
    orderData: orderOf(formType),
    orderby: AppConstants.sortOrderDesc,
    isScheduled: AppConstants.noValue,
    archived: formType === formTypes.archived,
    pending: formType === formTypes.pending,
    completed: formType === formTypes.completed,
    draft: formType === formTypes.draft,
    accessSecurityEnabled: user.accessSecurityEnabled,
    startDate: period?.startDate ?? '',
    endDate: period?.endDate ?? '',
    vorabelRoleId: user.group,
    enableIntegrationStatus: false,
    enableSftpIntegration: false,
    ...(asker.isEnableConfig(ConfigKeys.enableNursingAgencies) && {
      nursingAgencies: String(user.nursing_agencies ?? ''),
    }),
    ...(Number(user.group) !== AppConstants.patientGroupId && { siteIds: sites.join(',') }),
  };
}

/** One page of a tab. Drafts that colleagues share come from an endpoint of their own. */
export function worklistRequest(
  asker: WorklistAsker,
  filter: WorklistFilter,
  offset = 0,
  limit?: number,
): { endpoint: string; extraParams: FormWorklistQuery } {
  // An undefined `limit` makes the default page size of `formWorklistQuery` apply.
  const query = formWorklistQuery(asker, filter, offset, limit);
  // Both must hold; drafts without collaborative editing use the ordinary endpoint below.
  if (
    filter.formType === formTypes.draft &&
    asker.isEnableConfig(ConfigKeys.enableCollaborateEdit)
  ) {
    // The order matters: what follows the spread replaces the common values, such as the two
    // integration flags that are false there, and the sort field, which is always the sending time
    // here.
    return {
      endpoint: ApiEndpoints.getAllTaggedForms,
      extraParams: {
        ...query,
        enableIntegrationStatus: asker.isEnableConfig(ConfigKeys.enableIntegrationStatusWorklist),
        enableSftpIntegration: asker.isEnableConfig(ConfigKeys.enableSftp),
        isScheduled: AppConstants.statusAll.toLowerCase(),
        orderData: orderData.sentOn,
      },
    };
  }
  return {
    endpoint: ApiEndpoints.getMyFormWorklist,
    extraParams: { ...query, filterType: AppConstants.filterTypeMyWorkListDefault },
  };
}

/** The date filter goes by the same time. */
function orderOf(formType: FormType): string {
  // Archived forms are settled first, so they sort by deletion whatever `isDatedByUpdate` says of
  // them. For the other tabs that function also picks the `time` of a row in `FormService`, so
  // order and shown time agree.
  if (formType === formTypes.archived) return orderData.deletedOn;
  return isDatedByUpdate(formType) ? orderData.modifiedOn : orderData.sentOn;
}
