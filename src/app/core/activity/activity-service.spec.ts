/*
 * Checks the content, timing and chaining of the reports that ActivityService posts, with
 * HttpTestingController in the server's place. Most cases go through track, which sends one
 * activity, answers it and returns the posted form fields as strings. The service takes the reply
 * as the activity's id and ties the next report to it, so the order of reports within a case
 * matters. TestBed makes a new service for each case, but sessionStorage outlives it and has to be
 * cleared.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ActivityNames } from '../constants/activity-names';
import { storageKeys } from '../constants/storage-keys';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { Activity, ActivityService } from './activity-service';

describe('ActivityService', () => {
  let activities: ActivityService;
  let shared: SharedService;
  let server: HttpTestingController;

  beforeEach(() => {
    sessionStorage.clear();
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting()],
    });
    activities = TestBed.inject(ActivityService);
    shared = TestBed.inject(SharedService);
    server = TestBed.inject(HttpTestingController);
  });

  /** Sends a report, answers it and gives back its fields. */
  function track(activity: Activity, reply = ''): Record<string, string> {
    // Sends at once, together with opened pages that still wait. expectOne fails on more than one
    // request, so track must not be called while a page report is waiting.
    activities.trackActivity(activity);
    const request = server.expectOne(({ url }) => url.endsWith('/v4/track-activity.php'));
    // The default empty reply becomes the id 0, which the service ignores, so the chain stays as
    // it was.
    request.flush(reply);
    return Object.fromEntries(new URLSearchParams(request.request.body as string));
  }

  it('says who, where and on what', () => {
    shared.userData.set({ userId: 34, tenantId: 5 } as UserData);
    // The keyword looks like a place in a template. The finished description is later put into an
    // outer sentence that is given a date, and the keyword must still come out as typed.
    const unknown = track({
      type: ActivityNames.messaging,
      name: ActivityNames.searchMessage,
      des: {
        data: { displayName: 'Ann', keyword: '{date}' },
        desConstant: ActivityNames.searchMessageDes,
      },
      linkageId: 7,
    });
    expect(unknown).toMatchObject({
      activityType: ActivityNames.messaging,
      activityName: ActivityNames.searchMessage,
      activityDescription: expect.stringContaining('Ann searched messages for "{date}"'),
      createdBy: '34',
      tenantId: '5',
      linkageId: '7',
      testcase: '',
      latitude: '36.778259',
      longitude: '-119.417931',
      location_enabled: '0',
      notification_enabled: '0',
    });
    // Latitude 0 is a real position, so it must be sent as it is and not give way to the default
    // latitude.
    shared.vcLatitude.set(0);
    shared.vcLongitude.set(12.5);
    shared.isPermissionGranted.set(true);
    const located = { latitude: '0', longitude: '12.5', location_enabled: '1' };
    expect(track({})).toMatchObject({ ...located, notification_enabled: '1' });
  });

  // The middle column is what makes the waiting report go out, the last one the linkage ids
  // expected in sending order: the waiting page goes before the report that follows it.
  it.each<[string, () => void, string[]]>([
    ['a moment later', () => vi.runAllTimers(), ['Forms']],
    ['before the next report', () => activities.trackActivity({ linkageId: 7 }), ['Forms', '7']],
    ['when the session ends', () => activities.forgetSession(), ['Forms']],
  ])('reports an opened page once, %s', (_, goOn, expected) => {
    // Has to come before pageAccess, whose timer would otherwise be a real one.
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    // match takes the requests that it finds out of the controller, so each call gives only what
    // was sent since the call before.
    const sent = () =>
      server
        .match(() => true)
        .map(({ request }) => new URLSearchParams(request.body as string).get('linkageId'));

    activities.pageAccess('Forms');
    expect(sent()).toEqual([]);
    goOn();
    expect(sent()).toEqual(expected);
    // A timer left running after the report went out some other way would show up here as a second
    // request.
    vi.runAllTimers();
    expect(sent()).toEqual([]);
  });

  it('names failures and pages that come without a name', () => {
    activities.saveRouteData({ data: { title: 'Forms' }, url: '/forms?token=secret' });
    expect(track({ type: ActivityNames.exceptionHandler }).activityName).toBe(
      ActivityNames.apiException,
    );
    const page = track({ type: ActivityNames.pageAccess });
    expect(page.activityName).toBe(ActivityNames.pageNavigation);
    // The closing bracket is missing on purpose: a masked value runs up to the next "&", space,
    // quote or backslash, so the bracket after the address is masked with it.
    expect(page.activityDescription).toContain('Forms (/forms?token=***');
    expect(activities.currentPage()).toContain('Forms');
    expect(JSON.parse(sessionStorage.getItem(storageKeys.routeHistory) ?? '')).toEqual([
      { data: { title: 'Forms' }, url: '/forms?token=secret' },
    ]);
  });

  it('ties each report to the first and the last of its session', () => {
    // Gives the ids sent with the report; its own reply shows only in the next one.
    const chain = (reply: string, name = '') => {
      const { rootId, parentId, activityHierarchy } = track({ name }, reply);
      return [rootId, parentId, activityHierarchy];
    };
    expect(chain('11')).toEqual(['0', '0', '']);
    expect(chain('12')).toEqual(['11', '11', '11']);
    // The empty reply to this report changes nothing, so the sign-out after it sends the same ids.
    expect(chain('')).toEqual(['11', '12', '11,12']);
    // A sign-out still belongs to the old chain, but its reply 13 is dropped and the hierarchy
    // emptied. The next report therefore still carries root 11 and parent 12, and its reply 14
    // becomes the new root.
    expect(chain('13', ActivityNames.userLogout)).toEqual(['11', '12', '11,12']);
    expect(chain('14')).toEqual(['11', '12', '']);
    expect(chain('15')).toEqual(['14', '14', '14']);
  });

  it('reports a sign-in once, however often the connection is made anew', () => {
    shared.userData.set({ username: 'ann', authenticationToken: 'T1' } as UserData);
    activities.trackLoginActivity(21);
    // The same token means the same session, so this call only moves the chain on to 22.
    activities.trackLoginActivity(22);
    const body = server.expectOne(() => true).request.body as string;
    const { activityName, activityDescription, parentId } = Object.fromEntries(
      new URLSearchParams(body),
    );
    // The parent is 21 because the record was filled in during the first call, before the second
    // one moved the chain.
    expect([activityName, parentId]).toEqual([ActivityNames.userLogin, '21']);
    expect(activityDescription).toContain('ann signed in');

    shared.userData.set({ username: 'bo', authenticationToken: 'T2' } as UserData);
    // Stands for the login page reporting the sign-in itself. The service notes the token T2 then,
    // so the socket's call that follows adds no report.
    track({ type: ActivityNames.userAccess, name: ActivityNames.userLogin });
    activities.trackLoginActivity(23);
    server.expectNone(() => true);
  });

  // A report leaves the waiting list before its answer comes, so the service doesn't queue a
  // failed one again.
  it('bears a log that does not answer', () => {
    activities.trackActivity({});
    const request = server.expectOne(() => true);
    expect(() => request.flush('', { status: 500, statusText: 'Failed' })).not.toThrow();
  });
});
