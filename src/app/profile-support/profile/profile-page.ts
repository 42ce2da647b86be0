/*
 * Frames the profile: a bar of segments, the one that is open, and the state they share. The form
 * and the password change are provided here, so what was typed outlasts a switch between segments,
 * which destroys the component shown. The available segments follow the tenant's settings, and the
 * open one is derived from them. Each entry to the page restarts both services, and together they
 * answer whether there is unsaved input.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ConfigKeys } from '../../core/constants/config-keys';
import { storageKeys } from '../../core/constants/storage-keys';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import {
  Segment,
  SegmentBarComponent,
  segment,
} from '../../shared-ui/segment-bar/segment-bar-component';
import { ProfileInfoComponent } from './info/profile-info-component';
import { PasswordChange } from './password/password-change';
import { ProfilePasswordComponent } from './password/profile-password-component';
import { ProfileAdmissionsComponent } from './profile-admissions-component';
import { ProfileForm } from './profile-form';
import { ProfileSettingsComponent } from './settings/profile-settings-component';

@Component({
  selector: 'app-profile',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    ProfileAdmissionsComponent,
    ProfileInfoComponent,
    ProfilePasswordComponent,
    ProfileSettingsComponent,
    SegmentBarComponent,
  ],
  providers: [PasswordChange, ProfileForm],
  template: `
    <app-header headerTitle="MENU.MY_PROFILE" />
    <app-segment-bar [segments]="segments()" [(selectedValue)]="selectedSegment" />
    <ion-content>
      <div class="column">
        @switch (selectedSegment()) {
          @case ('profile-info') {
            <app-profile-info />
          }
          @case ('admission-details') {
            <app-profile-admissions [(selectedPatientForAdmission)]="selectedPatientForAdmission" />
          }
          @case ('password') {
            <app-profile-password />
          }
          @case ('settings') {
            <app-profile-settings />
          }
        }
      </div>
    </ion-content>
    <app-footer backButtonLink="home" />
  `,
  styles: `
    @use 'card-styles' as card;

    .column {
      @include card.column;
    }
  `,
})
export class ProfilePage implements PageWithInput {
  private readonly password = inject(PasswordChange);
  private readonly profile = inject(ProfileForm);
  private readonly settings = inject(TenantSettings);
  /**
   * Read once, when the page is created; a later change in storage does not reach this instance.
   */
  private readonly isSignedInAtOkta = !!localStorage.getItem(storageKeys.oktaLogin);

  protected readonly segments = computed(() => {
    // Both are needed: a user with an Okta login, and a tenant that has this switched on.
    const enableIDM = this.isSignedInAtOkta && this.settings.isEnableConfig(ConfigKeys.enableIDM);
    // The order here is the order in the bar. Conditions that fail leave `false` in the list,
    // which the filter drops. The first and last entries have no condition, so the list is not
    // empty.
    return [
      segment('profile-info', 'LABELS.PROFILE_INFO'),
      this.settings.showAdmissionTabInProfile &&
        segment('admission-details', 'ADMISSION.LABELS.ADMISSION_DETAILS'),
      enableIDM && segment('password', 'LABELS.PASSWORD'),
      segment('settings', 'LABELS.SETTINGS'),
    ].filter((shown) => shown !== false);
  });
  /** A setting that is pushed may take the open segment away. */
  protected readonly selectedSegment = linkedSignal<Segment[], string>({
    source: this.segments,
    // Keeps the open segment as long as it is still offered. If 'password' is open and its setting
    // is turned off, the search finds nothing and 'profile-info' opens. The first run has no
    // previous value and ends there too.
    computation: (segments, previous) =>
      (segments.find(({ value }) => value === previous?.value) ?? segments[0]).value,
  });
  /**
   * Starts with the first patient the user acts for, or else with the user. It is text because the
   * select element hands back text. It lives here so that the choice outlasts the admissions
   * segment.
   */
  protected readonly selectedPatientForAdmission = signal(
    String(
      this.profile.view().associatedUsers?.[0]?.patientId ?? this.profile.userDetails().userId,
    ),
  );

  constructor() {
    // The same instance may serve several visits, so the reset is tied to entering the page and
    // not to its construction.
    onPageEntry(() => {
      this.profile.restart();
      this.password.restart();
    });
  }

  hasUnsavedInput(): boolean {
    return this.profile.isChanged() || this.password.isTyped();
  }
}
