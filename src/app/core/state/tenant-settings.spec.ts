/*
 * Checks the answers of `TenantSettings` against small hand-made user records. Cases go through
 * `settingsOf`, which puts the record into the shared state and hands back the service, so a case
 * names only the fields it is about. The last test covers the time when nobody is signed in.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigKeys } from '../constants/config-keys';
import { PlatformInfo } from '../device/platform-info';
import { SharedService } from './shared-service';
import { TenantSettings } from './tenant-settings';
import { UserData } from './user-data';

/**
 * Call it once per test: the testing module can't be configured again after something was injected
 * from it.
 */
function settingsOf(user: Partial<UserData> | undefined, isNative = false): TenantSettings {
  TestBed.configureTestingModule({
    providers: [{ provide: PlatformInfo, useValue: { isNative } }],
  });
  TestBed.inject(SharedService).userData.set(user as UserData | undefined);
  return TestBed.inject(TenantSettings);
}

it.each([
  ['1', true],
  ['0', false],
  ['', false],
  ['true', false],
  [null, false],
  [undefined, false],
])('takes a switch of %j for %j', (value, expected) => {
  const config: UserData['config'] = {};
  // For undefined the key stays out of the record, whereas null leaves it there without a value;
  // both must read as off.
  if (value !== undefined) config[ConfigKeys.enableEduCenter] = value;
  expect(settingsOf({ config }).isEnableConfig(ConfigKeys.enableEduCenter)).toBe(expected);
});

// An empty text from the site counts as nothing said, so the tenant's value shows through.
it.each([
  [{ key: 'site' }, 'site'],
  [{ key: '' }, 'tenant'],
  [{}, 'tenant'],
  [undefined, 'tenant'],
])('prefers what a site says: %j', (siteConfigs, expected) => {
  const user = { config: { key: 'tenant' }, siteConfigs } as Partial<UserData>;
  expect(settingsOf(user).getSiteTenantConfigValue('key')).toBe(expected);
});

it.each([
  ['a nurse on the phone', { group: '2' }, true, true],
  ['a nurse in the browser', { group: '2' }, false, false],
  ['a patient on the phone', { group: '3' }, true, false],
  ['a link on the phone', { group: '2', appLessSession: true }, true, false],
  ['nobody', undefined, true, false],
])('offers offline forms to %s: %j', (_, user, isNative, expected) => {
  expect(settingsOf(user, isNative).isOfflineFormsEnabled()).toBe(expected);
});

// Ids match as text: home site '12' finds site 12 and wins, although site 14 is the one selected.
// With 12 and 14 both selected there is no only site, so the tenant's name is next.
it.each([
  ['the home site', { selectedHomeSite: '12', selectedSites: [14] }, '1', 'North Care'],
  ['the only site', { selectedSites: [12] }, '1', 'North Care'],
  ['several sites', { selectedSites: [12, 14] }, '1', 'Clinic'],
  ['a site without a name', { selectedSites: [14] }, '1', 'Clinic'],
  ['nothing', {}, '1', 'Clinic'],
  ['nothing, without a brand', {}, '0', 'Vorabel'],
])('names the app after %s', (_, selection, branding, expected) => {
  const user = {
    mySites: [{ id: 12, app_name: 'North Care' }, { id: 14 }],
    config: { app_name: 'Clinic', [ConfigKeys.enableSupportWidgetBranding]: branding },
  };
  expect(settingsOf(user).getAppName(selection)).toBe(expected);
});

it('answers everything for nobody', () => {
  const settings = settingsOf(undefined);
  expect(settings.isUserLoggedIn()).toBe(false);
  expect(settings.loggedUserIsPatient()).toBe(false);
  expect(settings.getConfigValue('token')).toBeUndefined();
  expect(settings.getSiteAppName(7)).toBeUndefined();
  expect(settings.getAppName({})).toBe('Vorabel');
});
