/*
 * Holds the cipher to the openssl format in both directions, using one fixed sample, and checks
 * that salts differ, that lengths survive and that unreadable input is refused.
 */
import { decryptText, encryptText } from './passphrase-cipher';

const passphrase = '9b2c1f6e-3d47-4a51-8c0e-5f7a2d9e1b34';
const text = '{"name":"Zoë Müller","note":"weekly visit, “no change” ✓","record":"MRN-00417"}';
/** Written by `openssl enc -aes-256-cbc -md md5 -salt -base64` from this text and passphrase. */
const byOpenssl = `U2FsdGVkX192rIAFMIOPHo8CKYcYBRYSzocmUzPrtZTCEIdMn5liiF8k7z8YjRqJ
7lx90B/GIJt4wpY28mKFP5jV0tyE/aLUFhxE8VKZfHDGeQ5MeRjrhy5EJXEMQl9k
aLrWJ4zaDE3CpqqWeMmnIA==
`;

// Without this the fixed salt would stay in place, and the next test needs two different ones.
afterEach(() => vi.restoreAllMocks());

it('reads what openssl has written', async () => {
  expect(await decryptText(byOpenssl, passphrase)).toBe(text);
});

it('writes what openssl would write with the same salt', async () => {
  // Bytes 0 to 7 are the mark, so the slice begins with the salt, of which the mock takes 8 bytes.
  const salt = Uint8Array.from(atob(byOpenssl), (character) => character.charCodeAt(0)).slice(8);
  vi.spyOn(crypto, 'getRandomValues').mockImplementation((array) => {
    (array as Uint8Array).set(salt.subarray(0, 8));
    return array;
  });
  // openssl breaks its base64 into lines, while `encryptText` writes a single one.
  expect(await encryptText(text, passphrase)).toBe(byOpenssl.replaceAll('\n', ''));
});

it('never writes a text twice alike, and reads every length back', async () => {
  const stored = await Promise.all([text, text].map((one) => encryptText(one, passphrase)));
  expect(stored[0]).not.toBe(stored[1]);
  // The long text is 200,002 bytes in UTF-8, so `toBase64` has to join many pieces of 8192.
  for (const one of ['', 'é'.repeat(100_001)]) {
    expect(await decryptText(await encryptText(one, passphrase), passphrase)).toBe(one);
  }
});

it.each([
  ['another passphrase', byOpenssl, 'other'],
  ['a text that was never encrypted', btoa('{"name":"Ann"}'), passphrase],
  ['no base64', '{"name":"Ann"}', passphrase],
  ['a text that was cut off', byOpenssl.slice(0, 90), passphrase],
])('refuses %s', async (_, stored, secret) => {
  await expect(decryptText(stored, secret)).rejects.toThrow();
});
