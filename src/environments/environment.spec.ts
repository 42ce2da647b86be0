/*
 * Checks the composed addresses by their form: on one machine, that prefixes and paths tell
 * services apart, and for an installation, that a closing slash changes nothing.
 */
import example from './deployment.settings.example.json';
import { localEnvironment } from './environment';
import { ServerSettings, environmentRecord } from './environment-record';

describe('addresses on this machine', () => {
  const addresses = Object.entries(localEnvironment('4200')).filter(([, value]) =>
    String(value).startsWith('http'),
  );
  // Gives the names of the settings whose address matches, so a failure shows which one is wrong.
  const named = (pattern: RegExp) =>
    addresses.filter(([, value]) => pattern.test(String(value))).map(([name]) => name);

  it("lets no other address begin like the core service's, by which its failures are known", () => {
    expect(named(/^http:\/\/core\.localhost:4200/)).toEqual(['javaApiBase']);
  });

  it('marks GraphQL addresses, and only these', () => {
    expect(named(/\/graphql/).sort()).toEqual([
      'apiGraphQl',
      'middlewareGraphQl',
      'middlewareSyncGraphQl',
      'multisiteGraphql',
      'ostrevaGraphql',
    ]);
  });
});

describe('the settings of an installation', () => {
  // The compiler tells which one the example lacks.
  const everySetting: Record<keyof ServerSettings, unknown> = example;

  it('may have a "/" at the end of each server', () => {
    const isServer = (value: unknown) => /^https:\/\/[^/]+$/.test(String(value));
    const copied = Object.fromEntries(
      Object.entries(everySetting).map(([name, value]) => [
        name,
        isServer(value) ? `${value}/` : value,
      ]),
    ) as unknown as ServerSettings;
    // Proves that a slash was really added, without which the comparison below would hold for two
    // equal inputs.
    expect(copied.apiServer).toBe('https://api.example.org/');
    expect(environmentRecord(copied, true)).toEqual(environmentRecord(example, true));
  });
});
