/*
 * Pairs each GraphQL document with its variables and hands both to one of three clients:
 * `middleware` for signature documents and the file list, `middlewareSync` for filing center
 * content and copies, `multisite` for site details and folder mappings. Reads also pass a fetch
 * policy, while mutations pass none. Many methods take the session token from the shared user data
 * at call time; a few use one that the caller supplies, and the multisite reads send none. The two
 * async methods at the end chain the multisite reads into a folder lookup and turn failures into
 * `false` instead of rejecting.
 */
import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { AppConstants } from '../constants/app-constants';
import { ConfigKeys } from '../constants/config-keys';
import { PlatformInfo } from '../device/platform-info';
import type { Id } from '../helpers/ids';
import { pick } from '../helpers/pick';
import { DocumentCounts } from '../state/shared-events';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { GraphqlAnswer, WatchedQuery } from './graphql-client';
import { GraphqlClients } from './graphql-clients';
import { GraphqlDocuments } from './graphql-documents';
import { GraphqlMutations } from './graphql-mutations';
import {
  DocumentActivity,
  DocumentsRequest,
  FileListRequest,
  FilingCopy,
  RecipientSearch,
  SignedDocument,
  SiteFolder,
  SiteFolderContentRequest,
  SiteFolderRequest,
  SiteRecord,
} from './graphql-requests';

/**
 * What `query` and `mutate` calls give back here; reads made through `watchQuery` return a
 * `WatchedQuery` instead, so callers can't swap one kind for the other.
 */
type Answer<T> = Observable<GraphqlAnswer<T>>;

/**
 * The GraphQL operations about documents, the filing center and sites; `PeopleGraphqlService` has the
 * others. The types of rows are the caller's: each area names the fields that it reads.
 */
@Service()
export class GraphqlService {
  private readonly clients = inject(GraphqlClients);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);
  private readonly platform = inject(PlatformInfo);

  // Documents to sign

  getDocumentsCount(): WatchedQuery<unknown> {
    const query = GraphqlDocuments.getSignatureRequestUnreadCount;
    const variables = { sessionId: this.session() };
    return this.clients.middleware.watchQuery({ query, variables }, 'network-only');
  }

  getDocumentsDetailedCounts(
    context?: HttpContext,
  ): WatchedQuery<{ mySignatureRequestCount: DocumentCounts }> {
    const query = GraphqlDocuments.mySignatureRequestCount;
    // Both dates go out as empty strings, so the caller has no way to narrow these counts to a
    // period.
    const variables = { sessionId: this.session(), startDate: '', endDate: '' };
    return this.clients.middleware.watchQuery({ query, variables, context }, 'network-only');
  }

  getDocuments<Row>(
    request: DocumentsRequest,
    context?: HttpContext,
  ): Answer<{ mySignatureRequest: { signatureRequest: Row[] } }> {
    // The `SIGNED` default applies only when `signatureStatus` is undefined, and only the by-id
    // branch below reads it. The list branch takes its status from the caller's
    // `signatureRequestFilterInput`, so the default has no effect there.
    const { siteId, signatureStatus = 'SIGNED', notifyOnSubmit } = request;
    const common = {
      sessionId: this.session(),
      ...pick(request, 'tenantId', 'crossTenantId'),
      site_id: siteId,
    };
    const isMulti = this.tenant.isMultiAdmissionsEnabled;
    // With `notifyOnSubmit` set, the request asks for one document by `documentId` with an empty
    // search text; otherwise it asks for a page of the list with the caller's filter, paging and
    // dates. Query and variables are chosen together because the two documents take different
    // variables. Both answers are read under the same `mySignatureRequest` field, so the caller
    // handles one shape.
    const operation = notifyOnSubmit
      ? {
          query: GraphqlDocuments.mySignatureRequestById(isMulti),
          variables: {
            ...common,
            signatureRequestFilterInput: { signatureStatus, searchText: '' },
            documentId: request.documentId,
          },
        }
      : {
          query: GraphqlDocuments.mySignatureRequest(isMulti),
          variables: {
            ...common,
            ...pick(request, 'signatureRequestFilterInput', 'paginationInput'),
            ...pick(request, 'startDate', 'endDate'),
          },
        };
    return this.clients.middleware.query({ ...operation, context }, 'network-only');
  }

  getDocumentDetails<Row>(
    id: Id,
    crossTenantId: Id,
    context?: HttpContext,
  ): Answer<{ signatureRequest: Row[] }> {
    const query = GraphqlDocuments.signatureRequest(this.tenant.isMultiAdmissionsEnabled);
    const variables = { sessionId: this.session(), id, crossTenantId };
    // The only read in this class that asks for `no-cache`; the others use `network-only` or
    // `cache-first`.
    return this.clients.middleware.query({ query, variables, context }, 'no-cache');
  }

  signatureRequestTypesDisplay<Row>(): WatchedQuery<{ signatureRequestTypesDisplay: Row[] }> {
    const { web, desktop, mobile } = AppConstants.platform;
    // The platform is reduced to two values: web is sent as the desktop value, and whatever else
    // the platform reports is sent as the mobile value.
    const device = this.platform.platformValue === web ? desktop : mobile;
    const query = GraphqlDocuments.signatureRequestTypesDisplay;
    const variables = { sessionId: this.session(), device };
    return this.clients.middleware.watchQuery({ query, variables }, 'network-only');
  }

  signatureRequestTextsDisplaySearch<Row>(
    { signatureRequestRecipients: search }: RecipientSearch,
    actionType: string,
    includeAllContacts = false,
  ): Answer<{ signatureRequestTextsDisplaySearch: Row[] }> {
    const { associated, onBehalf } = AppConstants.signatureRequestActionType;
    const canGetLink = this.tenant.isEnableConfig(ConfigKeys.enableApplessModel);
    // The first two flags depend on the action type. For `associated` they are true and false; for
    // `onBehalf` both are false, even when the appless setting is on. Any other action gives true
    // and true with that setting on, or false and true with it off. The third flag must agree with
    // the `includeAllContacts` variable below, which is sent only when it is true.
    const query = GraphqlDocuments.getSignatureRequestTextDisplaySearch(
      actionType !== onBehalf && (canGetLink || actionType === associated),
      actionType !== associated && actionType !== onBehalf,
      includeAllContacts,
    );
    // The `||` fallbacks replace empty strings as well as missing values, so an empty `siteId`
    // becomes '0'. The two conditional spreads work differently: spreading a falsy value adds no
    // key, so `filterByPatientId` is left out altogether rather than sent empty.
    const variables = {
      roles: search.roles,
      search: search.searchValue || '',
      site_id: search.siteId || '0',
      admissionId: search.admissionId || '',
      ...(search.filterByPatientId && { filterByPatientId: search.filterByPatientId }),
      sessionId: this.session(),
      ...(includeAllContacts && { includeAllContacts }),
    };
    return this.clients.middleware.query({ query, variables }, 'network-only');
  }

  signatureRequestTextsDisplay<Row>(request: {
    roles: unknown;
    siteId?: Id;
    admissionId?: string;
  }): Answer<{ signatureRequestTextsDisplay: Row[] }> {
    const query = GraphqlDocuments.signatureRequestTextsDisplay;
    // Unlike the search above, no fallbacks are filled in here: `roles`, `siteId` and
    // `admissionId` are taken from the request as they are.
    const variables = {
      sessionId: this.session(),
      ...pick(request, 'roles', 'siteId', 'admissionId'),
    };
    return this.clients.middleware.query({ query, variables }, 'network-only');
  }

  resendSignatureDocument(id: Id): Answer<unknown> {
    const query = GraphqlMutations.resendSignatureDocument;
    return this.clients.middleware.mutate({ query, variables: { sessionId: this.session(), id } });
  }

  cancelSignatureDocumentTenant(id: Id, cancellationReason?: string): Answer<unknown> {
    const query = GraphqlMutations.cancelSignatureDocumentTenant;
    // The action is fixed to `CANCEL`. An empty reason counts as no reason: spreading '' adds
    // nothing, so the `cancellationReason` key is absent and not blank.
    const variables = {
      sessionId: this.session(),
      id,
      action: 'CANCEL',
      ...(cancellationReason && { cancellationReason }),
    };
    return this.clients.middleware.mutate({ query, variables });
  }

  /**
   * Here the caller chooses the `action`, whereas cancelling fixes it. The cross-tenant id is a
   * required argument too.
   */
  archiveSignatureDocumentTenant(id: Id, crossTenantId: Id, action: string): Answer<unknown> {
    const query = GraphqlMutations.archiveSignatureDocumentTenant;
    const variables = { sessionId: this.session(), id, action, crossTenantId };
    return this.clients.middleware.mutate({ query, variables });
  }

  /**
   * An explicit `false` for `isFileFromGallery` is still sent, because only `undefined` drops out
   * when the variables are turned into JSON. Keep it a plain property: a conditional spread like
   * the one for the cancellation reason would lose the `false`.
   */
  completeDocumentSignatureRequest<Row>(
    documentId: Id,
    signaturePalette: readonly unknown[],
    isFileFromGallery?: boolean,
    context?: HttpContext,
  ): Answer<{ completeDocumentSignatureRequest: Row }> {
    const query = GraphqlMutations.completeDocumentSignatureRequest;
    // A missing value is not sent.
    const variables = {
      sessionId: this.session(),
      documentId,
      signaturePalette,
      isFileFromGallery,
    };
    return this.clients.middleware.mutate({ query, variables, context });
  }

  signDocument<Row>(
    document: SignedDocument,
    context?: HttpContext,
  ): Answer<{ signDocument: Row }> {
    const query = GraphqlMutations.signDocument;
    // The fields are named one by one, so a property newly added to `SignedDocument` does not
    // reach the server until its name is added to one of these lists.
    const variables = {
      sessionId: this.session(),
      ...pick(document, 'snapAndSaveApprove', 'contentID', 'pageCount'),
      ...pick(document, 'associateSignatureProcess', 'checkboxImageBehavior'),
      ...pick(document, 'completeSignatureProcess', 'approveSignatureProcess'),
      ...pick(document, 'documentOwner', 'documentName', 'signatureData'),
      ...pick(document, 'documentpageSize', 'signatureCrossTenant'),
    };
    return this.clients.middleware.mutate({ query, variables, context });
  }

  createDocumentActivity(activity: DocumentActivity, context?: HttpContext): Answer<unknown> {
    const query = GraphqlMutations.createDocumentActivity;
    // `sentDocumentVia` is a constant placed after the picked fields, so activities recorded
    // through this method are marked `APP_LESS` whatever the caller passes.
    const variables = {
      sessionId: this.session(),
      ...pick(activity, 'activityName', 'documentId', 'sender', 'recipient'),
      ...pick(activity, 'senderName', 'recipientName', 'recipientEmail'),
      ...pick(activity, 'recipientPhoneNumber', 'recipientCountryCode', 'accessCodeSentMedium'),
      sentDocumentVia: 'APP_LESS',
    };
    return this.clients.middleware.mutate({ query, variables, context });
  }

  /** Ends the session that a document's link opened. */
  expireToken(): Answer<unknown> {
    // This operation calls its variable `token`, but the value is the same session token that
    // other methods here send as `sessionId`.
    const query = GraphqlDocuments.expireToken;
    return this.clients.middleware.query(
      { query, variables: { token: this.session() } },
      'cache-first',
    );
  }

  getFileList<Row>(request: FileListRequest): Answer<{ documents: { data: Row[] } }> {
    const query = GraphqlDocuments.documents;
    // The session id comes from the request, not from `session()`, so the caller must fill it in;
    // the signed-in user's token is not used as a fallback.
    const variables = pick(request, 'limit', 'page', 'searchText', 'sessionId', 'siteIds', 'tagId');
    return this.clients.middleware.query({ query, variables }, 'network-only');
  }

  // Filing center and sites

  folderFilingCenterContent<Row>(
    folder: string,
    searchKey: string,
  ): WatchedQuery<{ getTenantFilingCenterContent: Row[] }> {
    const query = GraphqlDocuments.folderFilingCenterContent;
    // This read is fixed to the incoming type. The site variant below leaves the type to its
    // caller.
    const variables = { sessionId: this.session(), type: AppConstants.incoming, folder, searchKey };
    return this.clients.middlewareSync.watchQuery({ query, variables }, 'network-only');
  }

  siteTenantFilingCenterContent<Row>(
    request: SiteFolderContentRequest,
  ): Answer<{ getSiteTenantFilingCenterContent: Row[] }> {
    const query = GraphqlDocuments.getSiteTenantFilingCenterContent;
    // Both `sessionId` and `type` belong to the request here, so this works for a session other
    // than the one in the shared user data.
    const variables = pick(request, 'sessionId', 'type', 'folder', 'guid', 'searchKey', 'fromCrud');
    return this.clients.middlewareSync.query({ query, variables }, 'network-only');
  }

  copyToFilingCenterAfterSignature(copy: FilingCopy, context?: HttpContext): Answer<unknown> {
    // These variables serve both mutations below. The type is fixed to outgoing, the counterpart
    // of the incoming type used when reading a folder.
    const common = {
      sessionId: this.session(),
      ...pick(copy, 'fileUrlDownload', 'fileTargetNameUpdated', 'ownerIdCopyFilingCenter'),
      ...pick(copy, 'exchangeData', 'folderNameCopyFilingCenter'),
      type: AppConstants.outgoing,
    };
    // `copy.enableMultisite` only selects the mutation. The value sent under that name is the
    // application constant, not the caller's flag, and `siteId` is sent only in the multisite
    // form.
    const operation = copy.enableMultisite
      ? {
          query: GraphqlMutations.copyToFilingCenterAfterSignatureMultisite,
          variables: {
            ...common,
            enableMultisite: AppConstants.enableMultiSite,
            siteId: copy.siteId,
          },
        }
      : { query: GraphqlMutations.copyToFilingCenterAfterSignature, variables: common };
    return this.clients.middlewareSync.mutate({ ...operation, context });
  }

  siteDetails(siteId: Id, admissionId = ''): Answer<{ getSiteDetails?: SiteRecord | null }> {
    const isMulti = this.tenant.isMultiAdmissionsEnabled;
    const query = GraphqlDocuments.getSiteDetails(isMulti);
    const configs = AppConstants.siteDetailsConfigValues;
    // `admissionId` is sent only when multi admissions are on, following the same flag that builds
    // the query. Change the two together, since GraphQL servers reject a document that uses a
    // variable it does not declare. With the setting on and no admission given, an empty string is
    // sent.
    const variables = { siteId, ...(isMulti && { admissionId }), configs };
    return this.clients.multisite.query({ query, variables }, 'cache-first');
  }

  siteFCMappings(variables: SiteFolderRequest): Answer<{ siteFcMappings?: SiteFolder[] | null }> {
    const { getSiteFCMappings, getSiteFCMappingsPatient } = GraphqlDocuments;
    // Any truthy `patient` selects the patient form of the query. A patient of 0 or a missing one
    // selects the general form, so callers leave the key out when there is no patient.
    const query = variables.patient ? getSiteFCMappingsPatient : getSiteFCMappings;
    return this.clients.multisite.query({ query, variables: { ...variables } }, 'cache-first');
  }

  /** The folder that a site takes documents of a type from: "" when it has none, false on failure. */
  async fcmMapping(site: SiteRecord, docRefTypeId: Id, patient?: Id): Promise<string | false> {
    // The whole lookup sits inside the `try`, so a failed request, an observable that completes
    // without a value, or an answer without data all become `false`. Ids are converted with
    // `Number`, so '12' is sent as 12, and an empty or missing patient adds no key.
    try {
      const { data } = await firstValueFrom(
        this.siteFCMappings({
          docRefType: AppConstants.documentTagTypeValue,
          docRefTypeId: Number(docRefTypeId),
          siteRegistrationId: site.registrationId,
          ...(patient && { patient: Number(patient) }),
        }),
      );
      // Only the first mapping counts. A null list, an empty list or a first entry without a
      // folder each give "", while a first entry whose `fromFilingCenter` is 'In' gives 'In'. Both
      // "" and `false` are falsy, so a caller that must tell "no folder" from "failed" has to
      // compare with `===`.
      return data.siteFcMappings?.[0]?.filingCenterSiteConfig?.fromFilingCenter || '';
    } catch {
      return false;
    }
  }

  /** As `fcmMapping`, for a site of which only the id is known. */
  async fetchSites(
    siteId: Id,
    docRefTypeId: Id,
    patient?: Id,
    admissionId = '',
  ): Promise<string | false> {
    try {
      // The site has to be read first because the mapping query needs its `registrationId`, which
      // the caller of this method does not have.
      const { data } = await firstValueFrom(this.siteDetails(siteId, admissionId));
      const site = data?.getSiteDetails;
      // A site that is not found gives `false`, the same as a failure, whereas a site found
      // without a mapping gives "" from `fcmMapping`. That method handles its own errors, so the
      // `catch` here mainly covers the reading of the site.
      return site ? await this.fcmMapping(site, docRefTypeId, patient) : false;
    } catch {
      return false;
    }
  }

  /**
   * Read anew at each call, so a token that changes after sign-in is picked up without rebuilding
   * the service. Without user data the result is `undefined` and the operation is still passed to
   * the client; nothing here stops it.
   */
  private session(): string | undefined {
    return this.shared.userData()?.authenticationToken;
  }
}
