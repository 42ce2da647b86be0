/*
 * Renders the root component with the providers the app itself starts with and checks that a
 * router outlet sits directly inside the Ionic app element.
 */
import { TestBed } from '@angular/core/testing';
import { AppComponent } from './app-component';
import { appConfig } from './app-config';

describe('AppComponent', () => {
  it('gives pages a place to appear in', async () => {
    TestBed.configureTestingModule({ providers: appConfig.providers });
    const fixture = TestBed.createComponent(AppComponent);
    await fixture.whenStable();
    const page: HTMLElement = fixture.nativeElement;
    expect(page.querySelector('ion-app > ion-router-outlet')).not.toBeNull();
  });
});
