import { fromBase64 } from '../helpers/base64';
import { md5 } from './md5';

// The form that `openssl enc -aes-256-cbc -md md5 -salt -base64` writes and reads, so that what one
// app generation stored can be read by the next, and by hand.
const mark = new TextEncoder().encode('Salted__');
const saltLength = 8;
const keyLength = 32;
const ivLength = 16;

/** Each call draws a new salt, so equal texts do not look equal. */
export async function encryptText(text: string, passphrase: string): Promise<string> {
  const salt = crypto.getRandomValues(new Uint8Array(saltLength));
  const { key, iv } = await derive(passphrase, salt, 'encrypt');
  const bytes = new TextEncoder().encode(text);
  const sealed = await crypto.subtle.encrypt({ name: 'AES-CBC', iv }, key, bytes);
  return toBase64(join(mark, salt, new Uint8Array(sealed)));
}

/** Throws when the text is of another form or was encrypted with another passphrase. */
export async function decryptText(stored: string, passphrase: string): Promise<string> {
  const bytes = fromBase64(stored);
  if (!mark.every((byte, index) => byte === bytes[index])) throw new Error('Not an encrypted text');
  const start = mark.length + saltLength;
  const { key, iv } = await derive(passphrase, bytes.slice(mark.length, start), 'decrypt');
  const open = await crypto.subtle.decrypt({ name: 'AES-CBC', iv }, key, bytes.slice(start));
  // Another passphrase may leave a valid ending by chance, but hardly a valid text.
  return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(open);
}

async function derive(passphrase: string, salt: Uint8Array, use: 'encrypt' | 'decrypt') {
  const seed = join(new TextEncoder().encode(passphrase), salt);
  let last: Uint8Array = new Uint8Array();
  let material = new Uint8Array();
  while (material.length < keyLength + ivLength) {
    last = md5(join(last, seed));
    material = join(material, last);
  }
  const raw = material.slice(0, keyLength);
  return {
    key: await crypto.subtle.importKey('raw', raw, 'AES-CBC', false, [use]),
    iv: material.slice(keyLength),
  };
}

function join(...parts: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of parts) {
    whole.set(part, at);
    at += part.length;
  }
  return whole;
}

function toBase64(bytes: Uint8Array): string {
  let text = '';
  // In pieces: a call takes only so many arguments.
  for (let at = 0; at < bytes.length; at += 8192) {
    text += String.fromCharCode(...bytes.subarray(at, at + 8192));
  }
  return btoa(text);
}
