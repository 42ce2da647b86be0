/*
 * Compares what the app's source mentions with what the areas of the local platform offer, without
 * running the app. Endpoints and socket events are found by searching the source text for their
 * constants, and GraphQL documents are validated against the schemas that the areas make up
 * together. Each test collects what has no counterpart, so a failure names the entries.
 */
import { globSync, readFileSync } from 'node:fs';

import { parse, validate } from 'graphql';

import { ApiEndpoints } from '../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../src/app/core/constants/socket-events';
import { GraphqlDocuments } from '../src/app/core/graphql/graphql-documents';
import { GraphqlMutations } from '../src/app/core/graphql/graphql-mutations';
import { formsOf } from '../src/app/core/graphql/testing';
import type { Area } from './area';
import * as allAreas from './areas';
import { GraphqlServer, graphqlEndpoints } from './server/graphql';

const areas: Area[] = Object.values(allAreas);

/**
 * Specs are left out, so a name that only a test uses doesn't count. The folder is relative to the
 * working directory.
 */
function sourceOf(folder: string): string {
  return globSync(`${folder}/**/*.ts`, { exclude: ['**/*.spec.ts'] })
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
}

const app = sourceOf('src/app');

/** The entries of a table whose names the pattern finds in the app. */
function usedIn<Value>(table: Record<string, Value>, pattern: RegExp): [string, Value][] {
  const names = new Set([...app.matchAll(pattern)].map(([, name]) => name));
  // A pattern that no longer matches the app's code would find nothing missing and pass, so too
  // few names fail the test.
  expect(names.size).toBeGreaterThan(10);
  return Object.entries(table).filter(([name]) => names.has(name));
}

/** A browser test fails on a call without an answer, but only on the paths that it walks. */
describe('the local platform has a side for', () => {
  it('every endpoint that the app names', () => {
    // Some entries are only a piece of a path.
    const segments = (endpoint: string) => `/${endpoint.replace(/^\/|\/?([{?].*)?$/g, '')}/`;
    // Slashes at both ends make only whole segments match, and all from the first `{` or `?` goes:
    // `/visits/{id}/chat` becomes `/visits/`, which `visit` doesn't match.
    const served = areas.flatMap(({ routes = [] }) => routes).map((one) => segments(one.endpoint));
    const missing = usedIn(ApiEndpoints, /\bApiEndpoints\.(?!redirectURL)(\w+)/g).filter(
      ([, endpoint]) => !served.some((path) => path.includes(segments(endpoint))),
    );
    expect(missing).toEqual([]);
  });

  it('every GraphQL document, under each of its settings', () => {
    const server = new GraphqlServer(areas.flatMap(({ graphql = [] }) => graphql));
    const schemas = graphqlEndpoints.map((endpoint) => server.schemaOf(endpoint));
    // One schema that accepts a document is enough; it is refused only if all of them report
    // errors.
    const refused = [...formsOf(GraphqlDocuments), ...formsOf(GraphqlMutations)]
      .filter(([, text]) => schemas.every((schema) => validate(schema, parse(text)).length > 0))
      .map(([name]) => name);
    // No page sends these two.
    expect(refused).toEqual(['getSignatureRequestUnreadCount', 'getExternalSystems']);
  });

  it('every event that the app emits', () => {
    const answered = areas.flatMap(({ events = {} }) => Object.keys(events));
    const missing = usedIn(SocketEvents, /\bemitEvent\(\s*SocketEvents\.(\w+)/g).filter(
      ([, event]) => !answered.includes(event),
    );
    expect(missing).toEqual([]);
  });

  it('every other event that the app names', () => {
    // A looser check than the one for emitted events: the constant's name as a whole word anywhere
    // in the platform's source will do.
    const platform = sourceOf('local-platform');
    const missing = usedIn(SocketEvents, /\bSocketEvents\.(\w+)/g).filter(
      ([name]) => !new RegExp(`\\b${name}\\b`).test(platform),
    );
    expect(missing).toEqual([]);
  });
});
