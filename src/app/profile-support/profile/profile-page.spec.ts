/*
 * Checks that coming back to the profile page discards abandoned edits and typed passwords but
 * picks up what has since been stored. The page is created by hand with an empty template, so only
 * its class and its two providers are at work, and navigation triggers the restart.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { OktaService } from '../../core/session/okta-service';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { PasswordChange } from './password/password-change';
import { ProfileForm } from './profile-form';
import { ProfilePage } from './profile-page';

it('begins each visit with what is stored by then, not with what was given up', async () => {
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: '**', component: ProfilePage }])],
  });
  // An empty object is enough, as no password is submitted here.
  TestBed.overrideProvider(OktaService, { useValue: {} });
  TestBed.overrideComponent(ProfilePage, { set: { template: '', imports: [] } });
  const router = TestBed.inject(Router);
  const { userData } = TestBed.inject(SharedService);
  // Must come before the page is created: `ProfileForm` builds its first draft from the user while
  // it is constructed.
  userData.set({
    userId: 1,
    firstName: 'Ann',
    group: '2',
    config: {},
    useSavedSign: false,
  } as unknown as UserData);
  await router.navigate(['/profile']);
  const page = TestBed.createComponent(ProfilePage);
  // The page provides both services itself, so they come from its injector and not from `TestBed`.
  const { injector } = page.debugElement;
  const [profile, password] = [injector.get(ProfileForm), injector.get(PasswordChange)];
  // `load` stands for the site selector's report, `change` for an edit that is never saved.
  profile.load({ selectedSiteIds: [7] });
  profile.change({ firstName: 'Anna' });
  password.resetPasswordForm.currentPassword().value.set('secret');

  userData.update((user) => user && { ...user, useSavedSign: true });
  await router.navigate(['/home']);
  await router.navigate(['/profile']);
  // 'Anna' is gone, the switch follows the updated record, and the sites survive although the
  // record doesn't hold them.
  const stored = { firstName: 'Ann', useSavedSign: true, selectedSiteIds: [7] };
  expect(profile.draft()).toMatchObject(stored);
  expect(page.componentInstance.hasUnsavedInput()).toBe(false);
});
