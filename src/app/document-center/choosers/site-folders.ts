/*
 * Resolves a site's folder in two dependent queries: the site's details supply a registration id,
 * and that id, together with the reference for the request type, selects the mapping. Both run as
 * one task under the busy overlay, and an error from either ends in a message rather than a
 * rejection. Callers therefore tell three outcomes apart: a record that may be empty,
 * `'unknownSite'`, and undefined.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { SiteFolder } from '../../core/graphql/graphql-requests';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Failures } from '../../core/ui/failures';
import type { SignatureRequestType } from '../records';
import { mappingReference } from './filing-rules';

/** Finds the folder from which a site takes documents of a type. */
@Service()
export class SiteFolders {
  private readonly failures = inject(Failures);
  private readonly graphql = inject(GraphqlService);
  private readonly overlay = inject(BusyOverlay);
  private readonly settings = inject(TenantSettings);

  /** An empty record when the site maps none. Nothing after a failure, of which the user is told. */
  async fcmMapping(
    type: SignatureRequestType,
    siteId: number,
    admissionId = '',
  ): Promise<SiteFolder | 'unknownSite' | undefined> {
    try {
      const found = await this.overlay.during(this.findMapping(type, siteId, admissionId));
      // Both outcomes of `findMapping` are truthy, the empty record included, so a site without a
      // mapping doesn't end up here.
      if (!found) this.failures.show();
      return found;
    } catch (error) {
      this.failures.tell(error);
      return undefined;
    }
  }

  private async findMapping(
    type: SignatureRequestType,
    siteId: number,
    admissionId: string,
  ): Promise<SiteFolder | 'unknownSite'> {
    const { data } = await firstValueFrom(this.graphql.siteDetails(siteId, admissionId));
    if (!data.getSiteDetails) return 'unknownSite';
    const mappings = await firstValueFrom(
      this.graphql.siteFCMappings({
        ...mappingReference(type, this.settings.getConfigValue(ConfigKeys.documentExchangeMode)),
        siteRegistrationId: data.getSiteDetails.registrationId,
      }),
    );
    // The first mapping wins. A null list and an empty one both fall through to `{}`.
    return mappings.data.siteFcMappings?.[0] ?? {};
  }
}
