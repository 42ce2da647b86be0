import { HttpClient } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { SharedService } from '../state/shared-service';
import { GraphqlClient } from './graphql-client';

/** One client an endpoint, each with a cache of its own that ends with the session. */
@Service()
export class GraphqlClients {
  private readonly http = inject(HttpClient);
  private readonly shared = inject(SharedService);

  /** Staff, patients, profiles, video rooms. */
  readonly main = this.clientOf(environment.apiGraphQl);
  /** Documents to sign and the patient grid. */
  readonly middleware = this.clientOf(environment.middlewareGraphQl);
  /** The filing center. */
  readonly middlewareSync = this.clientOf(environment.middlewareSyncGraphQl);
  /** The partner's endpoint. */
  readonly middlewareOstreva = this.clientOf(environment.ostrevaGraphql);
  /** Sites and their folders. */
  readonly multisite = this.clientOf(environment.multisiteGraphql);

  private clientOf(endpoint: string): GraphqlClient {
    return new GraphqlClient(this.http, endpoint, this.shared);
  }
}
