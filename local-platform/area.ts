import type { GraphqlPart } from './server/graphql';
import type { Route } from './server/route';
import type { SocketAnswers } from './server/sockets';

/** What one area of the servers answers. An area is a file of its own, listed in areas/index.ts. */
export interface Area {
  routes?: Route[];
  /** Events that clients emit, by their wire name. */
  events?: SocketAnswers;
  graphql?: GraphqlPart[];
}
