import { TestBed } from '@angular/core/testing';
import { SessionService } from '../core/session/session-service';
import { SharedService } from '../core/state/shared-service';
import { AppLoader } from './app-loader';

it('covers the app while any part of it has to wait, with the message that one of them gives', async () => {
  const fixture = TestBed.createComponent(AppLoader);
  const shared = TestBed.inject(SharedService);
  const flags = [
    shared.isLoading,
    shared.harbrookLoader,
    TestBed.inject(SessionService).sessionLoader,
  ];
  const veil = async () => {
    await fixture.whenStable();
    return (fixture.nativeElement as HTMLElement).querySelector('.veil');
  };

  expect(await veil()).toBeNull();
  for (const flag of flags) {
    flag.set(true);
    expect(await veil()).not.toBeNull();
    flag.set(false);
    expect(await veil()).toBeNull();
  }
  shared.loaderMessage.set('Closing the window');
  expect((await veil())?.textContent).toContain('Closing the window');
});
