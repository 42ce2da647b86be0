/*
 * Opens the menu in a small host component, presses the form center and checks that the shared
 * date filter starts afresh. The real router and `SharedService` are used, so the test sees the
 * outcome of the navigation and of the reset.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { SideMenuComponent } from './side-menu-component';

/**
 * An empty page for the catch-all route, so that any address the menu opens resolves.
 */
@Component({ template: '' })
class SomePage {}

@Component({
  imports: [SideMenuComponent],
  template: '<app-menu /><div id="main"></div>',
})
class Shell {}

describe('SideMenuComponent', () => {
  it('starts every area with a fresh date filter', async () => {
    TestBed.configureTestingModule({
      providers: [provideRouter([{ path: '**', component: SomePage }])],
    });
    const shared = TestBed.inject(SharedService);
    // Only the form center is switched on, which is what puts its button in the menu.
    const config = { [ConfigKeys.enableFormCenter]: '1' };
    shared.userData.set({ displayName: 'Ann', config } as unknown as UserData);
    // The filter starts with a custom choice and range, so the values expected at the end cannot
    // simply be the ones it began with.
    shared.selectedDateOptions.set(AppConstants.filterSelectedOptions.custom);
    shared.selectedDateRange.set({ from: '12/01/2026', to: '12/02/2026' });

    const fixture = TestBed.createComponent(Shell);
    await fixture.whenStable();
    // The opening event is sent by hand and the fixture settles before the buttons are looked up.
    fixture.nativeElement.querySelector('ion-menu').dispatchEvent(new Event('ionWillOpen'));
    await fixture.whenStable();
    const buttons: HTMLButtonElement[] = [...fixture.nativeElement.querySelectorAll('button')];
    buttons.find(({ textContent }) => textContent?.includes('MENU.FORM_CENTER'))!.click();
    await fixture.whenStable();

    expect(TestBed.inject(Router).url).toBe('/form-center');
    // Besides the new address, the press has to raise `branchSwitched`, return the choice to the
    // last month and empty both ends of the range.
    expect(shared.branchSwitched()).toBe(true);
    expect(shared.selectedDateOptions()).toBe(AppConstants.filterSelectedOptions.lastMonth);
    expect(shared.selectedDateRange()).toEqual({ from: '', to: '' });
  });
});
