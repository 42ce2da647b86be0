import { localEnvironment } from './environment';

describe('addresses on this machine', () => {
  const addresses = Object.entries(localEnvironment('4200')).filter(([, value]) =>
    String(value).startsWith('http'),
  );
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
