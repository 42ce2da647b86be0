/*
 * Looks at the query that TaggedUserSearch hands to a faked doGet, and at what it makes of an
 * answer without rows.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of } from 'rxjs';
import { HttpRequestOptions } from '../http/http-request-options';
import { HttpService } from '../http/http-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { TaggedUserSearch } from './tagged-user-search';

describe('TaggedUserSearch', () => {
  // Two of the four security fields are left out: the search passes them on as undefined, which
  // toEqual does not mind.
  const security = { accessSecurityEnabled: true, accessSecurityType: 'site' };

  // A blank tag, the word "null" included, must vanish from the query, while 12 stays.
  it.each([
    ['null', {}, { pageCount: 1 }],
    [' ', {}, { pageCount: 1 }],
    [12, {}, { pageCount: 1, tagId: 12 }],
    [12, security, { pageCount: 1, tagId: 12, ...security }],
  ])('asks for the patients of tag "%s" as a user with %j', (tagId, user, expected) => {
    const doGet = vi.fn((_options: HttpRequestOptions) => of([]));
    TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: { doGet } }] });
    TestBed.inject(SharedService).userData.set(user as UserData);
    // Nobody subscribes: doGet is called while the observable is being built, so its arguments can
    // be read right after.
    TestBed.inject(TaggedUserSearch).getAssociatedPatientsByTagId({ pageCount: 1, tagId });
    expect(doGet.mock.calls[0][0].extraParams).toEqual(expected);
  });

  it('takes an empty answer for an empty list', async () => {
    const http = { doGet: () => of(null) };
    TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: http }] });
    const search = TestBed.inject(TaggedUserSearch).getUsersByTenantRoleWithTagId({});
    expect(await firstValueFrom(search)).toEqual([]);
  });
});
