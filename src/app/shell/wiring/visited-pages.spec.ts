/*
 * Sends a test router through two pages and checks which of them end up in the route history, in
 * memory as well as in session storage.
 */
import { provideHttpClient } from '@angular/common/http';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { ActivityService } from '../../core/activity/activity-service';
import { storageKeys } from '../../core/constants/storage-keys';
import { VisitedPages } from './visited-pages';

@Component({ template: '' })
class Page {}

it('goes on with the history of this tab, and leaves out pages that need no account', async () => {
  const before = { data: { title: 'Home' }, url: '/home' };
  // Stored before `follow()` runs, because that call takes up what the tab already holds.
  sessionStorage.setItem(storageKeys.routeHistory, JSON.stringify([before]));
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideRouter([
        { path: 'forms', component: Page },
        { path: 'link', component: Page, data: { needsNoAccount: true } },
      ]),
    ],
  });
  // Comes before the first navigation: router events are not replayed to a late subscriber.
  TestBed.inject(VisitedPages).follow();
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/link?token=secret');
  await router.navigateByUrl('/forms');

  const { routeHistory } = TestBed.inject(ActivityService);
  expect(routeHistory().map(({ url }) => url)).toEqual(['/home', '/forms']);
  // The whole stored text is searched, so a token in any field would fail this.
  expect(sessionStorage.getItem(storageKeys.routeHistory)).not.toContain('secret');
});
