export interface SignInProof {
  username: string;
  password: string;
  /** What the one-time code stands for: nothing, the password, or a second factor beside it. */
  code: 'none' | 'instead' | 'also';
  otp: string;
  /** Of the code that was sent last. */
  sessionId: string;
  /** The identity service also gets the password, in a field of its own. */
  oktaEnabled: boolean;
}

/** What the sign-in request carries as proof of who the user is. */
export function signInPayload(proof: SignInProof): Record<string, string> {
  const { username, password, otp, sessionId } = proof;
  const code: Record<string, string> = proof.code === 'none' ? {} : { otp, sessionId };
  if (proof.code === 'instead') return { username, password: '', ...code };
  const accessKey: Record<string, string> = proof.oktaEnabled
    ? { accessKey: toBase64(password) }
    : {};
  return { username, password, ...code, ...accessKey };
}

/** One byte a character as far as that goes, for the service reads existing passwords so. */
function toBase64(text: string): string {
  const fits = [...text].every((character) => character.charCodeAt(0) <= 0xff);
  return btoa(fits ? text : String.fromCharCode(...new TextEncoder().encode(text)));
}
