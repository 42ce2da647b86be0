/*
 * Sends a router from page to page and records for each visit its state and whether its signal has
 * ended, with calls in between.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { RoutePaths } from '../constants/route-paths';
import { onPageEntry } from './navigation-state';

@Component({ template: '' })
class AnyPage {}

it('begins a visit with each navigation to the page, and ends it with the next to another one', async () => {
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: '**', component: AnyPage }])],
  });
  const router = TestBed.inject(Router);
  const visits: { id?: number; signal: AbortSignal }[] = [];
  const seen = () => visits.map(({ id, signal }) => [id, signal.aborted]);
  // The kit shows the same page again, whatever was in its address at first.
  await router.navigate(['/admission'], { state: { id: 1 }, queryParams: { from: 'mail' } });
  // The first navigation is already over here, so the visit begins at once instead of with a
  // router event.
  TestBed.runInInjectionContext(() =>
    onPageEntry<{ id: number }>(({ id }, signal) => visits.push({ id, signal })),
  );

  await router.navigate(['/other'], { state: { id: 2 } });
  expect(seen()).toEqual([[1, true]]);
  await router.navigate(['/admission'], { state: { id: 3 } });
  await router.navigateByUrl(RoutePaths.videoCallPage);
  await router.navigate(['/admission'], { state: { id: 4 } });
  // The call neither ends visit 3 nor lets the way back begin another, so the state with id 4 is
  // never handed over.
  expect(seen().slice(1)).toEqual([[3, false]]);

  // Going on from the call to another page does end visit 3. The later return comes from a call
  // too, but with no visit open it begins a new one, without state.
  await router.navigateByUrl(RoutePaths.videoCallPage);
  await router.navigate(['/other']);
  await router.navigateByUrl(RoutePaths.videoCallPage);
  await router.navigate(['/admission']);
  expect(seen().slice(1)).toEqual([
    [3, true],
    [undefined, false],
  ]);
  TestBed.resetTestingModule();
  expect(visits.at(-1)?.signal.aborted).toBe(true);
});
