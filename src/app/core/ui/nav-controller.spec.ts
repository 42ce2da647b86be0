/*
 * Starts a navigation that never finishes and checks whether the open page counts as left in the
 * meantime. That depends on who leads: a controller with an injected `Page` reports to `Pages`
 * before it navigates, one without a page doesn't. `setUp` opens the page and builds its injector,
 * and each case picks its leader from there or from the root.
 */
import { Component, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { NavController as KitController } from '@ionic/angular/nav-controller';
import { Page, Pages } from '../helpers/pages';
import { CommonService } from './common-service';
import { NavController } from './nav-controller';
import { createPageInjector } from './page-services';

@Component({ template: '' })
class AnyPage {}

/** A page that is open; the way to the next one never ends. */
async function setUp() {
  // Runs only during `go('/inbox')`, when `page`, declared further down, has its value.
  const enter = () => {
    TestBed.inject(Pages).enter(page);
    return true;
  };
  // A guard that never settles keeps the navigation current, so the state halfway can be examined.
  const never = () => new Promise<boolean>(() => undefined);
  const go = (path: string) => TestBed.inject(Router).navigateByUrl(path);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'inbox', component: AnyPage, canActivate: [enter] },
        { path: 'login', component: AnyPage, canActivate: [never] },
      ]),
      { provide: KitController, useValue: { navigateRoot: go, navigateBack: go } },
    ],
  });
  const page = new Page(TestBed.inject(Pages));
  await go('/inbox');
  return { page, ofPage: createPageInjector(page, TestBed.inject(EnvironmentInjector)) };
}

it.each([
  ['the app leads away by itself, as at a sign-out', true, () => TestBed.inject(NavController)],
  ['the page leads on', false, (ofPage: EnvironmentInjector) => ofPage.get(NavController)],
  ['a service of the app leads for it', false, () => TestBed.inject(CommonService)],
])('while %s, the page has been left: %s', async (_who, isLeft, leaderOf) => {
  const { page, ofPage } = await setUp();
  expect(page.isLeft()).toBe(false);
  const leader = leaderOf(ofPage);
  if (leader instanceof CommonService) leader.redirectToPage('/login');
  else void leader.navigateRoot('/login');
  // The promise of `navigateRoot` would never resolve here, so the test waits for the router to be
  // under way instead.
  await vi.waitFor(() => expect(TestBed.inject(Router).currentNavigation()).toBeTruthy());
  expect(page.isLeft()).toBe(isLeft);
});
