/*
 * Renames users in the real `localStorage` and reads back both names that the device would offer,
 * the typed one and that of the fingerprint.
 */
import { renameOnDevice, userOfFinger } from './remembered-names';

afterEach(() => localStorage.clear());

it('has the login page offer the new name of whom it remembers, and of nobody else', () => {
  const names = () => [localStorage.getItem('rememberUsername'), userOfFinger()];
  localStorage.setItem('rememberUsername', 'Ann@clinic.test');
  localStorage.setItem('touchIdKey', 'tom@clinic.test');
  renameOnDevice('ann@clinic.test', 'ann@new.test');
  expect(names()).toEqual(['ann@new.test', 'tom@clinic.test']);
  renameOnDevice('tom@clinic.test', 'tom@new.test');
  // The second rename must match the name stored by the first, as `touchIdKey` still holds the
  // oldest one.
  renameOnDevice('tom@new.test', 'tom@newer.test');
  expect(names()).toEqual(['ann@new.test', 'tom@newer.test']);
  expect(localStorage.getItem('touchIdKey')).toBe('tom@clinic.test');
});
