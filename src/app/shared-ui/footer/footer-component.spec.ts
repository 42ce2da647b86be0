/*
 * Checks where the back arrow of the footer leads and when it is shown at all. The stubs write
 * each call into one list, so comparing the whole list also proves that no second way was taken.
 */
import { TestBed } from '@angular/core/testing';
import { TenantSettings } from '../../core/state/tenant-settings';
import { NavController } from '../../core/ui/nav-controller';
import { FooterComponent } from './footer-component';

// The rows fix the order of precedence: home beats a given link, and a link beats
// `blockNavigation`, so the second row must not emit `backAck`.
it.each([
  ['one page back', false, {}, 'back'],
  ['to the given page', false, { backButtonLink: '/forms', blockNavigation: true }, 'to /forms'],
  ['where the page leads', false, { blockNavigation: true }, 'told true'],
  ['home, for who came by a link', true, { backButtonLink: '/forms' }, 'to /appless/home'],
])('leads %s', async (_case, isAppLessHomeLoggedIn, inputs, expected) => {
  const went: string[] = [];
  // Makes the history longer than one entry before the component reads its length; otherwise the
  // first row would have no arrow to click.
  history.pushState(null, '');
  TestBed.configureTestingModule({
    providers: [
      {
        provide: NavController,
        useValue: {
          back: () => went.push('back'),
          navigateBack: async (path: string) => went.push(`to ${path}`),
        },
      },
      {
        provide: TenantSettings,
        useValue: { isAppLessHomeLoggedIn: () => isAppLessHomeLoggedIn },
      },
    ],
  });
  const fixture = TestBed.createComponent(FooterComponent);
  fixture.componentInstance.backAck.subscribe((isAsked) => went.push(`told ${isAsked}`));
  Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
  await fixture.whenStable();
  fixture.nativeElement.querySelector('#footer-back').click();
  expect(went).toEqual([expected]);
});

it('shows no arrow on the first page of a tab, from which it leads nowhere', async () => {
  const shown = async (inputs: object) => {
    // The helper runs twice in one test, and a module that has already made a component cannot be
    // configured again.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [{ provide: NavController, useValue: {} }],
    });
    vi.spyOn(history, 'length', 'get').mockReturnValue(1);
    const fixture = TestBed.createComponent(FooterComponent);
    Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
    await fixture.whenStable();
    return fixture.nativeElement.querySelector('#footer-back') !== null;
  };
  expect([await shown({}), await shown({ backButtonLink: '/forms' })]).toEqual([false, true]);
});
