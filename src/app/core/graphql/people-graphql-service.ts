/*
 * Builds the variables for operations on people and passes them, with the matching document, to
 * the `main` client; only the patient grid goes through `middleware`. The session token comes from
 * the shared user data in some methods and from the caller's request in others, so check which one
 * applies before reusing a method. Tenant settings and the user's role decide the form of a query
 * and which profile fields are sent. The patient document and address searches share the sorting
 * and filter helpers at the end.
 */
import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { AppConstants } from '../constants/app-constants';
import { isPresent } from '../helpers/blank';
import type { Id } from '../helpers/ids';
import { pick } from '../helpers/pick';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { GraphqlAnswer, WatchedQuery } from './graphql-client';
import { GraphqlClients } from './graphql-clients';
import { GraphqlDocuments } from './graphql-documents';
import { GraphqlMutations } from './graphql-mutations';
import {
  AddressSearchRequest,
  PatientDocumentsRequest,
  PatientGridRequest,
  UserUpdate,
  VideoRoom,
} from './graphql-requests';

type Answer<T> = Observable<GraphqlAnswer<T>>;
/**
 * Mirrors the `getSessionTenant` wrapper in the tenant documents: their rows arrive one level
 * deeper than those of the other operations.
 */
type OfTenant<T> = { getSessionTenant: T };

/** The GraphQL operations about people: staff, patients, the user's profile, chats and calls. */
@Service()
export class PeopleGraphqlService {
  private readonly clients = inject(GraphqlClients);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  siteListByUserId<Row>(
    crossTenantId: Id,
    userId: Id,
  ): Answer<{ siteListByUserId: { data: Row[] } }> {
    const query = GraphqlDocuments.siteListByUserId;
    return this.clients.main.query({ query, variables: { userId, crossTenantId } }, 'network-only');
  }

  getStaffsByRoles<Row>(values: {
    roleId?: number;
    siteIds?: string;
  }): WatchedQuery<OfTenant<{ roleBasedStaffs: Row[] }>> {
    const query = GraphqlDocuments.getRoleBasedStaffs;
    // Status, type and an empty search text are fixed, and the branch is the signed-in user's own
    // tenant, converted to a number for the query's `Int` variable. The caller adds only the role
    // and the sites.
    const variables = {
      sessionToken: this.session(),
      status: 0,
      type: 1,
      searchText: '',
      selectedBranchId: Number(this.shared.userData()?.tenantId),
      ...values,
    };
    return this.clients.main.watchQuery({ query, variables }, 'network-only');
  }

  getExternalSystems<Row>(): WatchedQuery<OfTenant<{ externalIntegrationSystems: Row[] }>> {
    const query = GraphqlDocuments.getExternalSystems;
    const variables = { sessionToken: this.session() };
    return this.clients.main.watchQuery({ query, variables }, 'cache-first');
  }

  getDelegatedRolesByRoleId<Row>(roleId: Id): WatchedQuery<OfTenant<{ delegatedRoles: Row[] }>> {
    const query = GraphqlDocuments.getDelegatedStaffRole;
    const variables = { sessionToken: this.session(), roleId };
    return this.clients.main.watchQuery({ query, variables }, 'cache-first');
  }

  getExternalSystemsByPatient<Row>(
    id: Id,
    admissionId = '',
  ): WatchedQuery<OfTenant<{ externalSystems: Row[] }>> {
    const isMulti = this.tenant.isMultiAdmissionsEnabled;
    const query = GraphqlDocuments.getExternalSystemsByPatient(isMulti);
    // The admission counts only when the tenant has multi admissions on and the value is present.
    // With the setting off, an admission of '7' is sent as ''. The variable itself is sent in both
    // cases because both forms of the query declare it.
    const ofAdmission = isMulti && isPresent(admissionId) ? admissionId : '';
    const variables = { sessionToken: this.session(), id, admissionId: ofAdmission };
    return this.clients.main.watchQuery({ query, variables }, 'cache-first');
  }

  patientExternalInfo<Row>(
    request: PatientGridRequest,
    context?: HttpContext,
  ): WatchedQuery<{ patientExternalInfo: { data: Row[] } }> {
    const query = GraphqlDocuments.getPatientExternalInfo;
    // The session comes from the request, but the three access security values are read from the
    // signed-in user. They are not taken from the request, so a caller can't set them through it.
    const user = this.shared.userData();
    const variables = {
      ...pick(request, 'sessionId', 'crossTenantId', 'startRow', 'endRow', 'sorting'),
      ...pick(request, 'rowGroups', 'filter', 'groupKeys', 'widgetField'),
      accessSecurityType: user?.accessSecurityType,
      accessSecurityIdentifierType: user?.accessSecurityIdentifierType,
      accessSecurityEsiValue: user?.accessSecurityEsiValue,
    };
    return this.clients.middleware.watchQuery({ query, variables, context }, 'network-only');
  }

  patientDetails<Row>(
    request: { sessionToken: string; patientUsersId: Id },
    context?: HttpContext,
  ): Answer<OfTenant<{ patientUsers: Row[] }>> {
    const query = GraphqlDocuments.getPatientDetails;
    // The token is the caller's here, not the one from `session()`, and the type makes it
    // required.
    const variables = pick(request, 'sessionToken', 'patientUsersId');
    return this.clients.main.query({ query, variables, context }, 'network-only');
  }

  patientDocuments<Row>(
    request: PatientDocumentsRequest,
    context?: HttpContext,
  ): Answer<OfTenant<{ patientDocuments: { data: Row[] } }>> {
    const query = GraphqlDocuments.getPatientDocuments;
    // The search text is matched against three columns, and the document type is fixed to `doc`.
    // Paging comes from the caller through `startRow` and `endRow`.
    const variables = {
      ...pick(request, 'sessionToken', 'patientId', 'startRow', 'endRow'),
      docType: 'doc',
      sorting: newestFirst,
      filter: containing(request.searchText, ['description', 'docCategory', 'fileName']),
    };
    return this.clients.main.query({ query, variables, context }, 'network-only');
  }

  addressSearch<Row>(
    request: AddressSearchRequest,
    context?: HttpContext,
  ): Answer<OfTenant<{ patientExternalAddress: { data: Row[] } }>> {
    // These names are sent as filter columns, so each must be one the server knows; they match
    // fields that the address query selects.
    const columns = ['city', 'line1', 'line2', 'state', 'country', 'district', 'zipCode'];
    const query = GraphqlDocuments.getAddressSearchData;
    // The request calls its token `sessionId`, while this query declares `sessionToken`, hence the
    // renaming instead of a `pick`.
    const variables = {
      admissionId: request.admissionId || '',
      sessionToken: request.sessionId,
      ...pick(request, 'patientId', 'tenantId', 'startRow', 'endRow'),
      sorting: newestFirst,
      filter: containing(request.searchText, columns),
    };
    return this.clients.main.query({ query, variables, context }, 'network-only');
  }

  updateUser<Row>(update: UserUpdate): Answer<{ updateUser: Row }> {
    const user = this.shared.userData();
    const isPatient = this.tenant.loggedUserIsPatient();
    const { userCaregiver, alternateContact } = AppConstants;
    // The two comparisons differ: the caregiver role is matched after lower-casing the role name,
    // the alternate contact role exactly as written. Without a role name the result is false.
    const isCaregiver =
      user?.roleName?.toLowerCase() === userCaregiver || user?.roleName === alternateContact;
    // Some keys depend on who is updating. Patients never send the names or `outOfOfficeInfo`,
    // `isCaregiver` is left out when `removeIsCaregiverKey` is set, and an empty `zip` is omitted,
    // so this method can't be used to clear a stored zip.
    const variables = {
      id: Number(user?.userId),
      ...pick(update, 'mobile', 'countryCode', 'countryIsoCode', 'languages', 'name'),
      ...pick(update, 'enableAutoHideWebNotifications', 'enableSmsNotifications'),
      ...pick(update, 'enableEmailNotifications', 'notificationSoundName', 'defaultSitesFilter'),
      ...pick(update, 'encodedUserSignature', 'useSavedSign'),
      profileUpdate: true,
      ...(!update.removeIsCaregiverKey && { isCaregiver }),
      sessionToken: this.session(),
      ...(!isPatient && pick(update, 'displayName', 'firstName', 'lastName', 'outOfOfficeInfo')),
      ...(update.zip && pick(update, 'zip')),
    };
    // The mutation is built from the same two conditions that decide the variables above: patient
    // or not, and zip present or not. Change a condition in both places, or the document and its
    // variables no longer match.
    const query = GraphqlMutations.updateUser(isPatient, !!update.zip);
    return this.clients.main.mutate({ query, variables });
  }

  // Chats and video rooms

  getMessageDeleteUndoHistory<Row>(
    variables: { messageId: Id },
    context?: HttpContext,
  ): Answer<{ getDeleteUndoHistoryByMessageId: { deleteUndoHistory: Row[] } }> {
    const query = GraphqlDocuments.getDeleteUndoHistoryByMessageId;
    return this.clients.main.query({ query, variables, context }, 'network-only');
  }

  createVideoRoom<Row>(
    room: { chatroomId: number; user: string; tenant: string },
    context?: HttpContext,
  ): Answer<{ createVidyoRoom: Row }> {
    const query = GraphqlMutations.createVideoRoom;
    const params = pick(room, 'user', 'tenant');
    // The chat room id travels beside `params`, which holds just the user and the tenant.
    const variables = { sessionToken: this.session(), chatroomId: room.chatroomId, params };
    return this.clients.main.mutate({ query, variables, context });
  }

  sendAppLessVideoData<Row>(
    room: VideoRoom,
    context?: HttpContext,
  ): Answer<{ sendApplessData: Row }> {
    const query = GraphqlMutations.sendAppLessVideoRoom;
    // The room id is sent twice, inside `params` and as a variable of its own. Missing optional
    // values become '' or 0, so these three keys are present in each request.
    const params = {
      ...pick(room, 'chatroomId', 'roomKey', 'roomPin', 'roomName', 'roomEntity', 'host'),
      action: room.action || '',
      videoId: room.videoId || 0,
      forwardUser: room.forwardUser || 0,
    };
    const variables = { sessionToken: this.session(), chatroomId: room.chatroomId, params };
    return this.clients.main.mutate({ query, variables, context });
  }

  deleteVideoData<Row>(
    { chatroomId }: { chatroomId: number },
    context?: HttpContext,
  ): Answer<{ deleteVidyoRoom: Row }> {
    const query = GraphqlMutations.deleteVideoRoom;
    const variables = { sessionToken: this.session(), chatroomId };
    return this.clients.main.mutate({ query, variables, context });
  }

  private session(): string | undefined {
    return this.shared.userData()?.authenticationToken;
  }
}

/**
 * Orders by id from high to low. The constant stands below the class but is read only when a
 * method runs, after the module has loaded. Both searches share this one array, so it must not be
 * changed in place.
 */
const newestFirst = [{ colId: 'id', sort: 'desc' }];

/**
 * Makes one condition per column, joined by OR, so a match in a single column is enough. For 'ann'
 * with the columns city and state, it returns two entries that both filter on 'ann'. An empty text
 * still yields an entry for each column.
 */
function containing(filter: string, columns: readonly string[]) {
  return columns.map((column) => ({ column, filter, type: 'contains', filterCondition: 'OR' }));
}
