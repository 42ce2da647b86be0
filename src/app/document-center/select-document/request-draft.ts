import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ConfigKeys } from '../../core/constants/config-keys';
import { latestNavigation } from '../../core/helpers/latest-navigation';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { SelectDocumentState, SignatureRequestType } from '../records';

/** What one visit of the select-document page begins with: the type and the tenant's settings. */
@Injectable()
export class RequestDraft {
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  readonly enableApplessMode = this.tenant.isEnableConfig(ConfigKeys.enableApplessModel);
  readonly enableDocumentManagement = this.tenant.isEnableConfig(
    ConfigKeys.enableDocumentManagement,
  );
  readonly enableMultiSite = this.tenant.isEnableConfig(ConfigKeys.enableMultiSite);
  readonly isMultiAdmissions = this.tenant.isMultiAdmissionsEnabled;
  readonly siteCount = this.shared.userData()?.mySites?.length ?? 0;

  /** Unset when a partner system opened the page. */
  selectDocState = readState(inject(Router));
  /** The outgoing folder of the site whose file was chosen in the filing center. */
  defaultFilingCenterFolder = '';

  private readonly partnerType = this.shared.automaticLinkedItems()?.documentTypeDetails as
    SignatureRequestType | undefined;

  /** Without a type there is nothing to do on the page. */
  readonly hasType = !!(this.selectDocState ?? this.partnerType?.id);

  get documentType(): SignatureRequestType {
    const type = this.selectDocState?.folder.doctype ?? this.partnerType;
    if (!type) throw new Error('The page was opened without a request type.');
    return type;
  }
}

function readState(router: Router): SelectDocumentState | undefined {
  // At the start of the app the page may be drawn only after the first navigation has ended.
  const { folder } = (latestNavigation(router)?.extras.state ?? {}) as Partial<SelectDocumentState>;
  return folder?.doctype && { folder };
}
