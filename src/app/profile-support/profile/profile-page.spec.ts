import { TestBed } from '@angular/core/testing';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { ProfileForm } from './profile-form';
import { ProfilePage } from './profile-page';

it('begins each visit with the choice about the saved signature that holds by then', () => {
  TestBed.overrideComponent(ProfilePage, { set: { template: '', imports: [] } });
  const { userData } = TestBed.inject(SharedService);
  userData.set({ userId: 1, group: '2', config: {}, useSavedSign: false } as unknown as UserData);
  const page = TestBed.createComponent(ProfilePage);
  userData.update((user) => user && { ...user, useSavedSign: true });
  page.componentInstance.ionViewWillEnter();
  expect(page.debugElement.injector.get(ProfileForm).draft().useSavedSign).toBe(true);
});
