const alphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~';

/** Of characters that every address carries as they are. */
export function generateRandomString(length: number): string {
  const bytes = crypto.getRandomValues(new Uint8Array(length));
  return Array.from(bytes, (byte) => alphabet[byte % alphabet.length]).join('');
}

/** The S256 challenge of a verifier; one of a length that no server takes gives way to a fresh one. */
export async function generateCodeChallenge(verifier: string): Promise<string> {
  const isFit = verifier.length >= 43 && verifier.length <= 128;
  const text = new TextEncoder().encode(isFit ? verifier : generateRandomString(128));
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', text));
  return btoa(String.fromCharCode(...hash))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '');
}
