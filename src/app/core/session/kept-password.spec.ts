/*
 * Checks that a changed password reaches the keychain only if the stored fingerprint user is the
 * one who changed it, whatever the case of the letters.
 */
import { TestBed } from '@angular/core/testing';
import { Keychain } from '../device/keychain';
import type { UserData } from '../state/user-data';
import { KeptPassword } from './kept-password';

afterEach(() => localStorage.clear());

it.each([
  ['hers', { touchIdKey: 'Ann@clinic.test' }, 'Ann@clinic.test'],
  [
    'hers by a former name',
    { touchIdKey: 'a@b.test', touchIdUsername: 'ann@clinic.test' },
    'a@b.test',
  ],
  ["a colleague's", { touchIdKey: 'tom@clinic.test' }, undefined],
  ['nobody', {}, undefined],
])('replaces the password that the phone keeps if it is %s', (_whose, stored, key) => {
  // The refusal must stay without effect, as nobody waits for the answer.
  const keepPassword = vi.fn().mockRejectedValue(new Error('The keychain is locked'));
  TestBed.configureTestingModule({
    providers: [{ provide: Keychain, useValue: { keepPassword } }],
  });
  Object.assign(localStorage, stored);
  const ann = { username: 'ann@clinic.test' } as UserData;
  TestBed.inject(KeptPassword).replace(ann, 'new');
  // The key is passed on exactly as stored, with its capital letter or former name.
  expect(keepPassword.mock.calls).toEqual(key ? [[key, 'new']] : []);
});
