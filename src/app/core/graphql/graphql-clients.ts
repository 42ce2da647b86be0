import { HttpClient } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { GraphqlClient } from './graphql-client';

/** One client an endpoint, each with a memory of its own that lasts as long as the app runs. */
@Service()
export class GraphqlClients {
  private readonly http = inject(HttpClient);

  /** Staff, patients, profiles, video rooms. */
  readonly main = new GraphqlClient(this.http, environment.apiGraphQl);
  /** Documents to sign and the patient grid. */
  readonly middleware = new GraphqlClient(this.http, environment.middlewareGraphQl);
  /** The filing center. */
  readonly middlewareSync = new GraphqlClient(this.http, environment.middlewareSyncGraphQl);
  /** The partner's endpoint. */
  readonly middlewareOstreva = new GraphqlClient(this.http, environment.ostrevaGraphql);
  /** Sites and their folders. */
  readonly multisite = new GraphqlClient(this.http, environment.multisiteGraphql);
}
