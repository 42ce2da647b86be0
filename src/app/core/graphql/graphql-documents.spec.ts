import { Kind, parse, visit } from 'graphql';

import { GraphqlDocuments } from './graphql-documents';
import { GraphqlMutations } from './graphql-mutations';

type Table = Readonly<Record<string, string | ((...settings: boolean[]) => string)>>;

/** Every form of every document: those that settings change, under each combination. */
function formsOf(table: Table): [name: string, text: string][] {
  return Object.entries(table).flatMap(([key, document]): [string, string][] => {
    if (typeof document === 'string') {
      return [[key, document]];
    }
    const combinations = Array.from({ length: 2 ** document.length }, (_, bits) =>
      Array.from({ length: document.length }, (_, place) => Boolean(bits & (1 << place))),
    );
    return combinations.map((settings) => [`${key}(${settings})`, document(...settings)]);
  });
}

const forms = [...formsOf(GraphqlDocuments), ...formsOf(GraphqlMutations)];

describe('GraphQL documents', () => {
  it.each(forms)('%s parses and uses exactly the variables that it declares', (_, text) => {
    const declared: string[] = [];
    const used = new Set<string>();
    visit(parse(text), {
      [Kind.VARIABLE_DEFINITION](node) {
        declared.push(node.variable.name.value);
        return false;
      },
      [Kind.VARIABLE](node) {
        used.add(node.name.value);
      },
    });
    expect(declared.toSorted()).toEqual([...used].toSorted());
  });

  it('lets only users who are not patients change their name and absence', () => {
    expect(GraphqlMutations.updateUser(true)).not.toMatch(/firstName|outOfOfficeInfo/);
    expect(GraphqlMutations.updateUser(false)).toMatch(/firstName[^]*outOfOfficeInfo/);
  });
});
