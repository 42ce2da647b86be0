/*
 * Covers where the brand comes from: the values stored on the device, read when the service is
 * constructed, and the table of host names. Storage is therefore cleared before each test and
 * filled before the service is injected.
 */
import { TestBed } from '@angular/core/testing';
import { BrandService } from './brand-service';

beforeEach(() => localStorage.clear());

// `constructor` stands for names that every plain object inherits: only an organisation's own key
// may match.
it.each([
  ['kestova', 'kestova'],
  [null, 'default'],
  ['gone', 'default'],
  ['constructor', 'default'],
])('takes up the organisation %j as %s', (stored, expected) => {
  if (stored) localStorage.setItem('organization', stored);
  localStorage.setItem('brandConfig', '{broken');
  const brand = TestBed.inject(BrandService);
  expect(brand.organization().alias).toBe(expected);
  expect(brand.brandConfig()).toBeUndefined();
});

it('dresses the window for a branded host and forgets the brand on any other', () => {
  document.head.innerHTML = '<link id="favicon" href="assets/icon/vorabel.svg">';
  const row = { tenantId: 7, title: 'Clinic', alias: 'clinic', theme: 'clinic', appName: 'Clinic' };
  const brand = TestBed.inject(BrandService);

  brand.setBrandedConfig({ 'care.clinic.test': row }, 'care.clinic.test');
  expect(document.title).toBe('Clinic');
  expect(document.getElementById('favicon')?.getAttribute('href')).toMatch(
    /\/a\/7\/img\/favicon.ico$/,
  );
  expect(brand.brandConfig()?.theme).toBe('clinic');

  // `localhost` has no row, so both the signal and the stored copy must go.
  brand.setBrandedConfig({ 'care.clinic.test': row }, 'localhost');
  expect(brand.brandConfig()).toBeUndefined();
  expect(localStorage.getItem('brandConfig')).toBeNull();
});
