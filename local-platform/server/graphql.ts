/*
 * Answers GraphQL calls from parts, each of which brings a piece of schema and the resolvers for
 * it. A call's host and path choose its endpoint, and the parts of that endpoint are joined into
 * one schema and one root object. Schemas are built at first use and kept, while the root object
 * is made anew for each call, because its functions close over the platform handed in.
 */
import { buildSchema, graphql, type GraphQLSchema } from 'graphql';

import type { Platform } from '../platform';
import { assertDistinct } from './distinct';
import { gridInputs } from './grid';
import { fieldsOf, type Incoming } from './incoming';
import { Answer, Refusal, type SignedInCall } from './route';
import { serverOfHost } from './servers';
import { requireAllowed } from './sessions';

/** Each endpoint has a schema of its own, under the name that the app gives its client. */
export const graphqlEndpoints = ['default', 'middleware', 'middlewareSync', 'multisite'] as const;
export type GraphqlEndpoint = (typeof graphqlEndpoints)[number];

/**
 * Arguments are typed `never` so that a part may declare its own argument types for each resolver.
 */
type Resolver = (args: never, call: SignedInCall, platform: Platform) => unknown;

export interface GraphqlPart {
  endpoint: GraphqlEndpoint;
  /** Types of the area, with its fields in `extend type Query` or `extend type Mutation`. */
  schema: string;
  /**
   * One for each field of Query and Mutation. Fields below `getSessionTenant` are declared in
   * `extend type SessionTenant` and answered as "SessionTenant.field".
   */
  answers: Record<string, Resolver>;
}

/**
 * The host comes first: "/sync/" counts only on the middleware host and "/multisite/" only
 * elsewhere.
 */
function endpointOf({ path, headers }: Incoming): GraphqlEndpoint {
  if (serverOfHost(headers.host) === 'middleware') {
    return path.startsWith('/sync/') ? 'middlewareSync' : 'middleware';
  }
  return path.startsWith('/multisite/') ? 'multisite' : 'default';
}

/**
 * A type must exist before a part can extend it, and must have a field, hence the `_` fields. The
 * grid inputs stand here once, so that no two parts declare them.
 */
const roots = `
  type SessionTenant { _: Boolean }
  type Query { getSessionTenant(sessionToken: String!): SessionTenant }
  type Mutation { _: Boolean }
  ${gridInputs}
`;
const ofTenant = 'SessionTenant.';

/** The variables that carry the session a second time, besides the header. */
const sessionVariables = ['sessionId', 'sessionToken', 'token'];

export class GraphqlServer {
  private readonly schemas = new Map<GraphqlEndpoint, GraphQLSchema>();

  constructor(private readonly parts: GraphqlPart[]) {
    // The endpoint is in the key, so two endpoints may share a field name. Within one endpoint,
    // the later resolver would silently replace the earlier.
    const fields = parts.flatMap(({ endpoint, answers }) =>
      Object.keys(answers).map((field) => `${field} of ${endpoint}`),
    );
    assertDistinct('GraphQL field', fields);
  }

  async answer(call: SignedInCall, platform: Platform): Promise<Answer> {
    const endpoint = endpointOf(call);
    const { query, variables, operationName } = fieldsOf(call.body);
    const values = fieldsOf(variables);
    // A variable that is left out passes, but one that is present must equal the token, so null is
    // refused too.
    if (sessionVariables.some((name) => name in values && values[name] !== call.session.token)) {
      throw new Refusal(401, 'The session variable is not the session of this request.');
    }
    // What a resolver throws, a Refusal included, becomes an entry in the result's errors, and the
    // status stays 200.
    const result = await graphql({
      schema: this.schemaOf(endpoint),
      source: String(query),
      variableValues: values,
      operationName: operationName ? String(operationName) : null,
      contextValue: call,
      rootValue: this.resolversOf(endpoint, platform),
    });
    // Without `data` the query never ran, as with a syntax error or an unknown field. A resolver
    // that fails leaves `data` in place and is no violation.
    if (!('data' in result)) {
      const [{ message }] = result.errors ?? [{ message: 'no answer' }];
      platform.violations.push(`The GraphQL call ${operationName} can't be run: ${message}`);
    }
    return new Answer(200, result);
  }

  fieldsOf(endpoint: GraphqlEndpoint): string[] {
    return this.partsOf(endpoint).flatMap(({ answers }) => Object.keys(answers));
  }

  schemaOf(endpoint: GraphqlEndpoint): GraphQLSchema {
    const known = this.schemas.get(endpoint);
    if (known) {
      return known;
    }
    const schema = buildSchema(
      [roots, ...this.partsOf(endpoint).map((part) => part.schema)].join('\n'),
    );
    this.schemas.set(endpoint, schema);
    return schema;
  }

  private resolversOf(endpoint: GraphqlEndpoint, platform: Platform): Record<string, unknown> {
    const answers = this.partsOf(endpoint).flatMap((part) => Object.entries(part.answers));
    const getSessionTenant: Record<string, unknown> = {};
    const root: Record<string, unknown> = { getSessionTenant };
    for (const [field, answer] of answers) {
      const owner = field.startsWith(ofTenant) ? getSessionTenant : root;
      // "SessionTenant.sites" is stored as "sites" under getSessionTenant, but permission is asked
      // under the full name. The graphql library calls these functions with the arguments and the
      // context value, which is the call.
      owner[field.replace(ofTenant, '')] = (args: never, call: SignedInCall) => {
        requireAllowed(call.session, field, args);
        return answer(args, call, platform);
      };
    }
    return root;
  }

  private partsOf(endpoint: GraphqlEndpoint): GraphqlPart[] {
    return this.parts.filter((part) => part.endpoint === endpoint);
  }
}
