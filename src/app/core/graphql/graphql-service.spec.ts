/*
 * Runs the two GraphQL services against Angular's fake HTTP backend, so no server is needed. The
 * first group walks a table of calls, each made as a given user, and compares the endpoint, the
 * operation name and the variables that leave. The second follows fetchSites through its chain of
 * requests by answering them one after the other. Each test gets its own services and backend from
 * the testing module.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Observable } from 'rxjs';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../constants/app-constants';
import { ConfigKeys } from '../constants/config-keys';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { GraphqlService } from './graphql-service';
import { PeopleGraphqlService } from './people-graphql-service';

interface Services {
  documents: GraphqlService;
  people: PeopleGraphqlService;
}

/**
 * The cast lets the record hold only the members that these calls need. userId is text here as in
 * the app's state, while the profile update is expected to send it as the number 34.
 */
const nurse = {
  userId: '34',
  tenantId: 5,
  group: '2',
  roleName: 'Nurse',
  authenticationToken: 'T1',
  config: {},
} as UserData;
/**
 * Differs from the nurse in group and role name alone, and the same updateUser call is then
 * expected to send isCaregiver true and no names.
 */
const patient = { ...nurse, group: '3', roleName: 'Caregiver' };
/**
 * With this setting at '1' the call siteDetails(7, 'A1') sends the admission; for the plain nurse
 * the same call leaves it out.
 */
const withAdmissions = { ...nurse, config: { [ConfigKeys.enableMultiAdmissions]: '1' } };
const middleware = environment.middlewareGraphQl;
const sessionId = 'T1';
const names = { displayName: 'Ann Lee', firstName: 'Ann', lastName: 'Lee', outOfOfficeInfo: {} };

/**
 * The call is a function because the services exist only once beforeEach has run, long after this
 * table is built.
 */
const calls: [
  what: string,
  user: UserData,
  call: (services: Services) => Observable<unknown>,
  url: string,
  operationName: string,
  variables: Record<string, unknown>,
][] = [
  [
    'the document that a notice is about',
    nurse,
    ({ documents }) =>
      documents.getDocuments({ notifyOnSubmit: true, documentId: 9, siteId: 7, tenantId: 5 }),
    middleware,
    'mySignatureRequestById',
    {
      sessionId,
      documentId: 9,
      site_id: 7,
      tenantId: 5,
      signatureRequestFilterInput: { signatureStatus: 'SIGNED', searchText: '' },
    },
  ],
  [
    'a list of documents',
    nurse,
    ({ documents }) => documents.getDocuments({ siteId: 7, paginationInput: { page: 1 } }),
    middleware,
    'mySignatureRequest',
    { sessionId, site_id: 7, paginationInput: { page: 1 } },
  ],
  [
    'documents by ids that came as text',
    nurse,
    ({ documents }) => documents.getDocuments({ siteId: '7', tenantId: '5', crossTenantId: '6' }),
    middleware,
    'mySignatureRequest',
    { sessionId, site_id: '7', tenantId: 5, crossTenantId: 6 },
  ],
  [
    'canceling without a reason',
    nurse,
    ({ documents }) => documents.cancelSignatureDocumentTenant(9),
    middleware,
    'cancelSignatureDocument',
    { sessionId, id: 9, action: 'CANCEL' },
  ],
  [
    'recipients',
    nurse,
    ({ documents }) =>
      documents.signatureRequestTextsDisplaySearch(
        { signatureRequestRecipients: { roles: '2', filterByPatientId: 3 } },
        AppConstants.signatureRequestActionType.recipients,
        true,
      ),
    middleware,
    'getSignatureRequestTextDisplaySearch',
    {
      sessionId,
      roles: '2',
      search: '',
      site_id: '0',
      admissionId: '',
      filterByPatientId: 3,
      includeAllContacts: true,
    },
  ],
  [
    'a site',
    nurse,
    ({ documents }) => documents.siteDetails(7, 'A1'),
    environment.multisiteGraphql,
    'getSiteDetails',
    { siteId: 7, configs: AppConstants.siteDetailsConfigValues },
  ],
  [
    'a site of an admission',
    withAdmissions,
    ({ documents }) => documents.siteDetails(7, 'A1'),
    environment.multisiteGraphql,
    'getSiteDetails',
    { siteId: 7, admissionId: 'A1', configs: AppConstants.siteDetailsConfigValues },
  ],
  [
    'staff of a role',
    nurse,
    ({ people }) => people.getStaffsByRoles({ roleId: 2, siteIds: '7' }).valueChanges,
    environment.apiGraphQl,
    'getRoleBasedStaffs',
    {
      sessionToken: 'T1',
      status: 0,
      type: 1,
      searchText: '',
      selectedBranchId: 5,
      roleId: 2,
      siteIds: '7',
    },
  ],
  [
    "a patient's documents",
    nurse,
    ({ people }) =>
      people.patientDocuments({
        sessionToken: 'T1',
        patientId: 3,
        startRow: 0,
        endRow: 20,
        searchText: 'x',
      }),
    environment.apiGraphQl,
    'getPatientDocuments',
    {
      sessionToken: 'T1',
      patientId: 3,
      startRow: 0,
      endRow: 20,
      docType: 'doc',
      sorting: [{ colId: 'id', sort: 'desc' }],
      filter: ['description', 'docCategory', 'fileName'].map((column) => ({
        column,
        filter: 'x',
        type: 'contains',
        filterCondition: 'OR',
      })),
    },
  ],
  [
    "a nurse's profile",
    nurse,
    ({ people }) => people.updateUser({ mobile: '1', ...names }),
    environment.apiGraphQl,
    'updateUser',
    {
      sessionToken: 'T1',
      id: 34,
      mobile: '1',
      profileUpdate: true,
      isCaregiver: false,
      ...names,
    },
  ],
  [
    "a patient's profile, without the names",
    patient,
    ({ people }) => people.updateUser({ mobile: '1', ...names }),
    environment.apiGraphQl,
    'updateUser',
    { sessionToken: 'T1', id: 34, mobile: '1', profileUpdate: true, isCaregiver: true },
  ],
];

describe('GraphQL operations', () => {
  let services: Services;
  let server: HttpTestingController;

  beforeEach(() => {
    // provideHttpClientTesting comes second because it replaces the backend that provideHttpClient
    // sets up.
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting()],
    });
    server = TestBed.inject(HttpTestingController);
    services = {
      documents: TestBed.inject(GraphqlService),
      people: TestBed.inject(PeopleGraphqlService),
    };
  });

  it.each(calls)('ask for %s', (_, user, call, url, operationName, variables) => {
    // The user has to be in place before the call, since the token, the tenant and the settings
    // behind the expected variables come from there.
    TestBed.inject(SharedService).userData.set(user);
    // HttpClient sends nothing until somebody subscribes, so without this line expectOne would
    // find no request.
    call(services).subscribe();
    // Fails if no request or more than one went to this address, so a call sent to the wrong
    // endpoint is caught too.
    const { body } = server.expectOne(url).request;
    // A partial match, because the body also carries the query text.
    expect(body).toMatchObject({ operationName });
    // As it travels: without the members that have no value.
    const sent = JSON.parse(JSON.stringify(body)) as { variables: unknown };
    // A full match: a variable too many fails as well, which is how the patient's row proves that
    // the names stay behind.
    expect(sent.variables).toEqual(variables);
  });

  const site = { getSiteDetails: { registrationId: 'R7' } };
  const folder = { siteFcMappings: [{ filingCenterSiteConfig: { fromFilingCenter: 'Inbox' } }] };

  // Each row lists one answer for each request expected. Without a site there is just one, because
  // the search must end there: a second request would stay unanswered and the test would run into
  // its time limit.
  it.each<[string, object[], string | false]>([
    ['its folder', [{ data: site }, { data: folder }], 'Inbox'],
    ['"" without a folder', [{ data: site }, { data: { siteFcMappings: [] } }], ''],
    ['false without a site', [{ data: { getSiteDetails: null } }], false],
    ['false after a failure', [{ data: site }, { errors: [{ message: 'No' }] }], false],
  ])('finds for a site %s', async (_, answers, expected) => {
    // Not awaited yet, since the promise can settle only after the answers below have been given.
    const found = services.documents.fetchSites(7, '12', '3');
    for (const answer of answers) {
      // Lets promise steps that are already queued run, so that the request is out before it is
      // looked for.
      await Promise.resolve();
      server.expectOne(environment.multisiteGraphql).flush(answer);
      // A timer runs only after the queued promise callbacks, so the code that reads this answer
      // has finished and the next request is waiting when the loop goes on. In the first row the
      // answer with 'R7' leads to the folder request, whose answer gives 'Inbox'.
      await new Promise((resolve) => setTimeout(resolve));
    }
    expect(await found).toBe(expected);
  });
});
