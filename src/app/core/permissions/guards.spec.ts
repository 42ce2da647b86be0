/*
 * Drives configPermissionGuard and permissionGuard through a real router and judges them by the
 * address where a navigation ends. The first group sets the user record and fires
 * configValuesUpdated, so that it also covers the check on a page that is already open. The second
 * fills the PermissionStore before it navigates, since the guard reads the privileges during the
 * navigation.
 */
import { Location } from '@angular/common';
import { Component, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CanActivateFn, Router, Routes, provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { ConfigKeys } from '../constants/config-keys';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { configPermissionGuard } from './config-permission-guard';
import { messageCenterTypePermission } from './message-center-type-permission';
import { permissionGuard } from './permission-guard';
import { PermissionStore } from './permission-store';

@Component({ template: '' })
class Page {}

const component: Type<unknown> = Page;
/**
 * Redirects unconditionally. It stands before configPermissionGuard on the private route, and the
 * router follows the redirect of the earlier guard, so /appLessPage wins over /login.
 */
const toLinks: CanActivateFn = () => TestBed.inject(Router).parseUrl('/appLessPage');
/**
 * The router takes the first match, so the catch-all must stay last. It also gives the redirect
 * targets, such as /login, /no and /access-denied, a page to land on.
 */
const routes: Routes = [
  {
    path: 'form-center',
    canActivate: [configPermissionGuard],
    data: { permissions: { only: ConfigKeys.enableFormCenter } },
    children: [{ path: 'pending', component }],
  },
  { path: 'private', canActivate: [toLinks, configPermissionGuard], component },
  {
    path: 'messages/:type',
    canActivate: [permissionGuard],
    data: { permissions: { only: messageCenterTypePermission, redirectTo: '/no' } },
    component,
  },
  { path: '**', component },
];

const user = (config: UserData['config']) => ({ group: '2', config }) as UserData;

async function open(address: string): Promise<string> {
  await RouterTestingHarness.create(address);
  return TestBed.inject(Router).url;
}

beforeEach(() => TestBed.configureTestingModule({ providers: [provideRouter(routes)] }));

describe('configPermissionGuard', () => {
  // The record has to be set before the event is sent, because the guard's subscriber reads the
  // switch from the current user data.
  const switchForms = async (value: string) => {
    const shared = TestBed.inject(SharedService);
    shared.userData.set(user({ [ConfigKeys.enableFormCenter]: value }));
    shared.configValuesUpdated.next(null);
    // The guard starts its redirect without handing back a promise, so a turn of the event loop
    // lets that navigation finish before the address is read.
    await new Promise((done) => setTimeout(done));
    return TestBed.inject(Router).url;
  };

  it.each([
    ['to the login page', '/form-center/pending', '/login'],
    ['where the guard before it says', '/private', '/appLessPage'],
  ])('leads a visitor whose record is missing %s', async (_, address, expected) => {
    expect(await open(address)).toBe(expected);
  });

  // The guard's service subscribes when it is first created, which here happens on entering the
  // form center; the switch to '0' then reaches it.
  it('sends away those who are in a center when it is switched off', async () => {
    await switchForms('1');
    await open('/home');
    await TestBed.inject(Router).navigateByUrl('/form-center/pending');
    expect(await switchForms('0')).toBe('/access-denied');
    const location = TestBed.inject(Location);
    // The history is /home and then /access-denied, because the refusal replaced the entry of the
    // form center. With an added entry, going back would show /form-center/pending instead.
    location.back();
    expect(location.path()).toBe('/home');
  });

  // The check walks the active route tree, and /home matches the catch-all route, which has no
  // guard to ask again.
  it('leaves alone those who have left that center', async () => {
    await switchForms('1');
    await open('/form-center/pending');
    await TestBed.inject(Router).navigateByUrl('/home');
    expect(await switchForms('0')).toBe('/home');
  });
});

describe('permissionGuard', () => {
  // The row "constructor" guards the own-property lookup: a plain index would find the inherited
  // Object function, treat it as a needed privilege and lead to /no.
  it.each([
    ['active', [], '/messages/active'],
    ['archived', [], '/no'],
    ['archived', ['showArchive'], '/messages/archived'],
    ['masked', ['showArchive'], '/no'],
    ['constructor', [], '/messages/constructor'],
  ])('leads to %s with the privileges %j', async (type, privileges, expected) => {
    TestBed.inject(PermissionStore).setPermissions(privileges);
    expect(await open(`/messages/${type}`)).toBe(expected);
  });
});
