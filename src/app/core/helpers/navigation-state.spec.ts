import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { RoutePaths } from '../constants/route-paths';
import { onPageEntry } from './navigation-state';

@Component({ template: '' })
class AnyPage {}

it('tells a page that stays on the stack the state of each navigation to it, and of no other', async () => {
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: '**', component: AnyPage }])],
  });
  const router = TestBed.inject(Router);
  const heard: unknown[] = [];
  await router.navigate(['/admission'], { state: { id: 1 } });
  TestBed.runInInjectionContext(() => onPageEntry<{ id: number }>(({ id }) => heard.push(id)));

  await router.navigate(['/other'], { state: { id: 2 } });
  await router.navigate(['/admission'], { state: { id: 3 } });
  await router.navigate(['/other'], { state: { id: 4 } });
  await router.navigate(['/admission']);
  await router.navigateByUrl(RoutePaths.videoCallPage);
  await router.navigate(['/admission'], { state: { id: 5 } });

  expect(heard).toEqual([1, 3, undefined]);
});
