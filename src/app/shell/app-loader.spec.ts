/*
 * Runs the loader against a real router and a real BusyOverlay, going from one URL to the next to
 * see when the veil stays and when it falls.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { BusyOverlay } from '../core/state/busy-overlay';
import { AppLoader } from './app-loader';

@Component({ template: '' })
class Page {}

it('covers a page until its work has ended or the user has left it', async () => {
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: '**', component: Page }])],
  });
  const fixture = TestBed.createComponent(AppLoader);
  const overlay = TestBed.inject(BusyOverlay);
  const router = TestBed.inject(Router);
  const veil = async () => {
    await fixture.whenStable();
    return (fixture.nativeElement as HTMLElement).querySelector('.veil');
  };

  expect(await veil()).toBeNull();
  await router.navigateByUrl('/inbox');
  overlay.begin({ message: 'Closing the window' });
  expect((await veil())?.textContent).toContain('Closing the window');
  // Only the query changes here, so the user is still on the same page and the veil has to stay.
  // The next step changes the path, which takes it away although nobody ended the work.
  await router.navigateByUrl('/inbox?tab=archive');
  expect(await veil()).not.toBeNull();
  await router.navigateByUrl('/room/7');
  expect(await veil()).toBeNull();
});
