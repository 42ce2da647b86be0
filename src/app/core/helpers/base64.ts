/**
 * Turns base64 into bytes: atob gives one character for each byte, so its code is the byte's
 * value. Malformed text throws.
 */
export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
}
