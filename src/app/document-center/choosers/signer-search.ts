/*
 * Turns a search for people into server requests and brings the answers into the form of
 * `ListedPerson`. `signers` covers recipients and, for another action type, staff;
 * `delegatedStaff` lists staff by role without a search text, and `patients` fetches a numbered
 * page of patients. The first two answer with a finished `Page`, the last with bare rows. The
 * helpers before the class give the ids by which people and rows are told apart.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { isTrueValue } from '../../core/helpers/blank';
import type { RecipientRecord } from '../../core/people/recipients';
import { TaggedUserSearch } from '../../core/people/tagged-user-search';
import { UserService } from '../../core/people/user-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { getPatientDisplayName } from '../../core/ui/display-names';
import { TextService } from '../../core/ui/text-service';
import type { Page } from '../../shared-ui/paged-list/paged-list';
import type { SignatureRequestType } from '../records';
import type { ListedPerson } from './chooser.records';

export interface PeopleQuery {
  text: string;
  /** None stands for all. */
  siteIds: readonly number[];
}

interface SignerQuery extends PeopleQuery {
  admissionId?: string;
  /** Leaves out all other patients and their contacts. */
  filterByPatientId?: number;
}

const { recipients } = AppConstants.signatureRequestActionType;

/**
 * Reads either spelling of the id, `userId` first, and makes it a string so that numeric and
 * textual ids compare equal.
 */
export function idOfPerson({ userId, userid }: ListedPerson): string {
  return String(userId ?? userid);
}

/** Somebody who looks after two patients has a row for each. */
export function idOfRow(person: ListedPerson): string {
  // Without `careGiver` the second part is empty: person 12 gives `12-`, and the same person in
  // the row for patient 34 gives `12-34`.
  return [idOfPerson(person), person.careGiver?.userId].join('-');
}

/**
 * An empty associate role list falls back to the type's general signing roles.
 */
function staffRolesOf(type: SignatureRequestType): string {
  return type.associateUserSignatureByRoles || type.signatureByRoles;
}

/** Finds the people of a signature request. */
@Service()
export class SignerSearch {
  private readonly graphql = inject(GraphqlService);
  private readonly patientSearch = inject(TaggedUserSearch);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly users = inject(UserService);

  async signers(
    type: SignatureRequestType,
    { text, siteIds, admissionId, filterByPatientId }: SignerQuery,
    actionType: string = recipients,
  ): Promise<Page<ListedPerson>> {
    // Any action type but `recipients` counts as staff, which switches the roles that are sent and
    // turns on the filter at the end.
    const isStaff = actionType !== recipients;
    // An empty role list is sent as undefined. The sites go out as one string, `[4, 7]` as `4,7`.
    const signatureRequestRecipients = {
      roles: (isStaff ? staffRolesOf(type) : type.signatureByRoles) || undefined,
      searchValue: text,
      siteId: siteIds.join(),
      admissionId: this.sentAdmission(admissionId),
      filterByPatientId,
    };
    const { data } = await firstValueFrom(
      this.graphql.signatureRequestTextsDisplaySearch<RecipientRecord & ListedPerson>(
        { signatureRequestRecipients },
        actionType,
        !isStaff,
      ),
    );
    const found = data.signatureRequestTextsDisplaySearch;
    const rows = await this.users.transformUserList(found, actionType, type);
    // Staff sign in the app, and are sent no link.
    const canSign = ({ isVirtual }: ListedPerson) => !isStaff || !isTrueValue(isVirtual);
    return { rows: rows.filter(canSign), isLast: true };
  }

  async delegatedStaff(
    type: SignatureRequestType,
    admissionId?: string,
  ): Promise<Page<ListedPerson>> {
    const { data } = await firstValueFrom(
      this.graphql.signatureRequestTextsDisplay<ListedPerson>({
        roles: staffRolesOf(type),
        // The server takes the tenant here, whatever the variable's name says.
        siteId: String(this.shared.userData()?.tenantId),
        admissionId: this.sentAdmission(admissionId),
      }),
    );
    const staff = data.signatureRequestTextsDisplay ?? [];
    // A row's own `id` wins over the `userId` put before it, because the spread comes later. A
    // missing answer has already become an empty list.
    return { rows: staff.map((one) => ({ id: one.userId, ...one })), isLast: true };
  }

  async patients({ text, siteIds }: PeopleQuery, pageCount: number): Promise<ListedPerson[]> {
    const { patientValue, displayNamePatientCaregiverFormat: format } = AppConstants;
    const hasAgencies = this.settings.isEnableConfig(ConfigKeys.enableNursingAgencies);
    // An empty site selection joins to an empty string, and the default site id is sent in its
    // place.
    const rows = await firstValueFrom(
      this.patientSearch.getAssociatedPatientsByTagId({
        siteIds: siteIds.join() || AppConstants.defaultSiteId,
        isTenantRoles: '',
        roleId: AppConstants.patientGroupId,
        status: AppConstants.notRejected,
        needVirtualPatients: true,
        pageCount,
        searchKeyword: text,
        nursingAgencies: hasAgencies ? String(this.shared.userData()?.nursing_agencies ?? '') : '',
      }),
    );
    // The enrolment status goes into the text itself, which the filing center prefers to
    // `displayName` when it builds a patient's line.
    return rows.map((row) => {
      const name = getPatientDisplayName(this.texts, row, patientValue, format);
      const status = isTrueValue(row.passwordStatus)
        ? AppConstants.enrolledUser
        : AppConstants.showVirtualUser;
      return { ...(row as ListedPerson), displayText: `${name} (${status})` };
    });
  }

  /**
   * With multi-admission off, a given admission id is dropped, so callers may pass one without
   * checking the setting.
   */
  private sentAdmission(admissionId = ''): string {
    return this.settings.isMultiAdmissionsEnabled ? admissionId : '';
  }
}
