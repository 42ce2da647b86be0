import type { GraphqlPart } from './server/graphql';
import type { Route } from './server/route';
import type { SocketAnswers } from './server/sockets';
import type { World } from './world/world';

/** What one area of the servers knows and answers: a file or folder, listed in areas/index.ts. */
export interface Area {
  /**
   * Gives a new world the area's part: the fields that the area has declared on `World`, its demo
   * records and files, and the settings and privileges that the demo clinic needs for it. Areas are
   * seeded in no set order, so this may read only what `world/` holds.
   */
  seed?(world: World): void;
  routes?: Route[];
  /** Events that clients emit, by their wire name. */
  events?: SocketAnswers;
  graphql?: GraphqlPart[];
}
