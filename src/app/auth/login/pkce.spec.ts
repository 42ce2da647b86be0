/*
 * Checks the challenge against a known pair and the replacement of unfit verifiers.
 */
import { generateCodeChallenge } from './pkce';

describe('generateCodeChallenge', () => {
  it('is what the standard gives for its own example', async () => {
    const verifier = 'dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk';
    const challenge = 'E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM';
    expect(await generateCodeChallenge(verifier)).toBe(challenge);
  });

  // Just outside the accepted 43 to 128.
  it.each([42, 129])(
    'replaces a verifier of %i characters, which no server takes',
    async (size) => {
      const [first, second] = await Promise.all(
        [1, 2].map(() => generateCodeChallenge('a'.repeat(size))),
      );
      expect(first).toMatch(/^[\w-]{43}$/);
      // Equal verifiers give different challenges only if each was replaced by a random one.
      expect(first).not.toBe(second);
    },
  );
});
