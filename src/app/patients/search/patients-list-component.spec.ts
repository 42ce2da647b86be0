/*
 * Drives the list with a fake `doPost` through the real search client and the real hand-over
 * state, so the cache rules of those classes are tested along with the component. `show` fills the
 * cache before the component exists and returns helpers to count rows, tap elements and read the
 * request bodies. The tests then tell apart the rows that came from the cache, 30 of them, and
 * those from the fake server, always 2, by count alone.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { NavController } from '../../core/ui/nav-controller';
import { PatientHandOver } from '../hand-over/patient-hand-over';
import type {
  PatientRecord,
  PatientSearchContext,
  PatientSearchRequest,
} from './patient-search.records';
import { PatientsListComponent } from './patients-list-component';

/**
 * Ids count up from `from`: `rows(100, 2)` gives 100 and 101, which don't clash with the cached 0
 * to 29.
 */
const rows = (from: number, count: number) =>
  Array.from({ length: count }, (_, i) => ({ userid: from + i, tenantid: 5 }) as PatientRecord);
const settings = { title: '', header: '', userPage: 'invite' };
const lastSearch = { searchText: 'whit', operation: 'search', siteIds: '7,9' };

/** Shows the list after a search that has fetched three full pages. */
async function show(context: PatientSearchContext, { siteIds = '7,9', multiSite = '1' } = {}) {
  // The stub never reports an intersection, so a further page comes only from the tap on `.more`.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe = vi.fn();
      unobserve = vi.fn();
      disconnect = vi.fn();
    },
  );
  const requests: PatientSearchRequest[] = [];
  const doPost = ({ payload }: { payload: string }) => {
    // The client sends the body as JSON text, so it is parsed here to be compared field by field.
    requests.push(JSON.parse(payload));
    return of({ data: rows(100, 2) });
  };
  const navigateForward = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpService, useValue: { doPost } },
      { provide: ActivityService, useValue: { trackActivity: vi.fn() } },
      { provide: NavController, useValue: { navigateForward } },
    ],
  });
  const config: UserData['config'] = { enable_multisite: multiSite };
  TestBed.inject(SharedService).userData.set({ config } as UserData);
  const handOver = TestBed.inject(PatientHandOver);
  handOver.patientSearchSiteIds.set(siteIds);
  // Has to happen before the component is created, since its first `ngOnChanges` already looks
  // into the cache.
  handOver.patientDataList.set({ query: lastSearch, rows: rows(0, 30), isLast: false });

  const fixture = TestBed.createComponent(PatientsListComponent);
  fixture.componentRef.setInput('manageSearchData', context);
  await fixture.whenStable();
  const host: HTMLElement = fixture.nativeElement;
  const count = () => host.querySelectorAll('li').length;
  const tap = async (selector: string) => {
    host.querySelector<HTMLElement>(selector)?.click();
    await fixture.whenStable();
  };
  return { fixture, handOver, requests, navigateForward, count, tap };
}

afterEach(() => vi.unstubAllGlobals());

it.each([['whit'], [undefined]])(
  'carries on behind the cached rows for the text %j',
  async (searchKey) => {
    const { handOver, requests, count, tap } = await show({ searchKey, settings });
    // Both at once: all cached rows are shown, and no request went out for them.
    expect([count(), requests]).toEqual([30, []]);

    await tap('.more');
    // The offset is the number of cached rows. The reply has 2 rows, fewer than the limit of 10,
    // so the cache ends at 32 rows with `isLast` set.
    expect(requests).toEqual([{ ...lastSearch, offset: 30, limit: 10 }]);
    expect(count()).toBe(32);
    expect(handOver.patientDataList()).toMatchObject({ rows: { length: 32 }, isLast: true });
  },
);

// Each case changes one thing that enters the query, and `difference` is what that does to the
// request. The offset of 0 shows that the search starts over.
it.each([
  ['text', { searchKey: 'cart', settings }, {}, { searchText: 'cart' }],
  ['choice of sites', { searchKey: 'whit', settings }, { siteIds: '' }, { siteIds: '0' }],
  ['site setting', { searchKey: 'whit', settings }, { multiSite: '0' }, { siteIds: '0' }],
  ['operation', { searchKey: 'whit', page: 'form' }, {}, { operation: 'associatedPatientSearch' }],
])('does not show the cached rows for another %s', async (_, context, sites, difference) => {
  const { requests, count } = await show(context, sites);
  expect(requests).toEqual([{ ...lastSearch, ...difference, offset: 0, limit: 10 }]);
  expect(count()).toBe(2);
});

it('hands a chooser the patient, and opens no page', async () => {
  const { fixture, navigateForward, tap } = await show({ searchKey: 'a', page: 'document' });
  const chosen = vi.fn();
  fixture.componentInstance.selectPatient.subscribe(chosen);
  await tap('#patient-1');
  // The second fetched row has the id 101, and its `tenantid` of 5 has become text on the way out.
  expect(chosen.mock.calls).toEqual([[{ patient: { userid: 101, tenantid: '5' } }]]);
  expect(navigateForward).not.toHaveBeenCalled();
});
