/*
 * Parses each query and mutation text that formsOf draws from the two tables and compares the
 * variables it declares with those it uses. A slip in a handwritten text, or in a part that a flag
 * adds, thus fails here before a server sees it.
 */
import { Kind, parse, visit } from 'graphql';

import { GraphqlDocuments } from './graphql-documents';
import { GraphqlMutations } from './graphql-mutations';
import { formsOf } from './testing';

const forms = [...formsOf(GraphqlDocuments), ...formsOf(GraphqlMutations)];

describe('GraphQL documents', () => {
  it.each(forms)('%s parses and uses exactly the variables that it declares', (_, text) => {
    const declared: string[] = [];
    const used = new Set<string>();
    visit(parse(text), {
      // Returning false keeps the visitor out of the definition; otherwise its inner variable node
      // would count as a use and no unused variable would be found.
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
    expect(GraphqlMutations.updateUser(true, false)).not.toMatch(/firstName|outOfOfficeInfo/);
    // [^]* also crosses line breaks, so firstName has to come before outOfOfficeInfo.
    expect(GraphqlMutations.updateUser(false, false)).toMatch(/firstName[^]*outOfOfficeInfo/);
  });
});
