import { HttpClient, HttpContext } from '@angular/common/http';
import { Observable, Subject, defer, filter, ignoreElements, map, merge, of, tap } from 'rxjs';
import { storageKeys } from '../constants/storage-keys';
import type { SharedService } from '../state/shared-service';
import { getStorageItem } from '../storage/web-storage';

export interface GraphqlOperation {
  /** The document's text, with one named operation. */
  query: string;
  variables: Readonly<Record<string, unknown>>;
  /** What the interceptors should know. */
  context?: HttpContext;
}

/**
 * "cache-first" answers from memory what was fetched before with the same variables.
 * "network-only" always asks, and lets watched queries know; "no-cache" leaves no trace at all.
 */
export type FetchPolicy = 'cache-first' | 'network-only' | 'no-cache';

export interface GraphqlAnswer<T> {
  data: T;
}

/** A query whose stream goes on: whoever fetches the same anew, all its watchers get the answer. */
export interface WatchedQuery<T> {
  readonly valueChanges: Observable<GraphqlAnswer<T>>;
}

interface GraphqlReply<T> {
  data?: T | null;
  errors?: { message: string }[];
}

/** The server took the request and could not do what it asks. */
export class GraphqlError extends Error {
  constructor(readonly errors: readonly { message: string }[]) {
    super(errors.map(({ message }) => message).join('\n'));
    this.name = 'GraphqlError';
  }
}

/**
 * One GraphQL endpoint. Written for this app because the usual client weighs a fifth of the whole
 * first load, for a normalised cache that no page needs.
 */
export class GraphqlClient {
  /** Keys hold no user, so it is emptied with every session. */
  private readonly kept = new Map<string, unknown>();
  private fetched = new Subject<{ key: string; data: unknown }>();

  constructor(
    private readonly http: HttpClient,
    private readonly endpoint: string,
    private readonly sessions: Pick<SharedService, 'endedSessions' | 'onSessionEnd' | 'userData'>,
  ) {
    sessions.onSessionEnd(() => {
      this.kept.clear();
      // Watchers hold their variables, the token among them, and would hear the next user's answers.
      this.fetched.complete();
      this.fetched = new Subject();
    });
  }

  query<T>(operation: GraphqlOperation, policy: FetchPolicy): Observable<GraphqlAnswer<T>> {
    return defer(() => {
      const key = keyOf(operation);
      if (policy === 'cache-first' && this.kept.has(key)) {
        return of({ data: this.kept.get(key) as T });
      }
      const session = this.sessions.endedSessions;
      return this.send<T>(operation).pipe(
        tap(({ data }) => {
          if (policy === 'no-cache' || session !== this.sessions.endedSessions) return;
          // What is always fetched anew would only fill the memory.
          if (policy === 'cache-first') this.kept.set(key, data);
          this.fetched.next({ key, data });
        }),
      );
    });
  }

  watchQuery<T>(
    operation: GraphqlOperation,
    policy: Exclude<FetchPolicy, 'no-cache'>,
  ): WatchedQuery<T> {
    const key = keyOf(operation);
    return {
      valueChanges: defer(() => {
        const answers = this.fetched.pipe(
          filter((answer) => answer.key === key),
          map(({ data }) => ({ data: data as T })),
        );
        const own = this.query<T>(operation, policy);
        const isKept = policy === 'cache-first' && this.kept.has(key);
        // A fetched answer arrives with all the others; here only its failure counts.
        return merge(answers, isKept ? own : own.pipe(ignoreElements()));
      }),
    };
  }

  mutate<T>(operation: GraphqlOperation): Observable<GraphqlAnswer<T>> {
    return this.send<T>(operation);
  }

  private send<T>({ query, variables, context }: GraphqlOperation): Observable<GraphqlAnswer<T>> {
    return defer(() => {
      const user = this.sessions.userData();
      // A link's token is stored only once its user has passed the check.
      const token =
        getStorageItem(storageKeys.authToken) || (user?.appLessSession && user.authenticationToken);
      const body = {
        operationName: operationName(query),
        variables: typed(query, variables),
        query,
      };
      return this.http.post<GraphqlReply<T> | null>(this.endpoint, body, {
        headers: token ? { authorizationtoken: token } : {},
        credentials: 'omit',
        context,
      });
    }).pipe(
      map((reply) => {
        if (reply?.errors?.length) throw new GraphqlError(reply.errors);
        // A gateway that refuses the token answers with a status in the body, and nothing else.
        if (!reply?.data) throw new GraphqlError([{ message: 'The answer holds no data.' }]);
        return { data: reply.data };
      }),
    );
  }
}

function keyOf({ query, variables }: GraphqlOperation): string {
  return JSON.stringify([query, variables]);
}

/** Ids reach the app as text as often as not, and a server refuses text where `Int` is declared. */
function typed(query: string, variables: GraphqlOperation['variables']): object {
  const numbers = [...query.matchAll(/\$(\w+):\s*Int\b/g)].flatMap(([, name]) => {
    const value = variables[name];
    return typeof value === 'string' && /^\d+$/.test(value) ? [[name, Number(value)]] : [];
  });
  return { ...variables, ...Object.fromEntries(numbers) };
}

function operationName(query: string): string | undefined {
  return /\b(?:query|mutation)\s+(\w+)/.exec(query)?.[1];
}
