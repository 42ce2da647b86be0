/*
 * Asks the server for a room's members with one GET, whose parameters depend on the tenant's
 * settings and on whether a message is being forwarded. User and setting are read at each call, so
 * a change shows in the next request. Failures and an empty answer are left to the caller.
 */
import { Service, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { ChatRoomUsers } from '../chat-records';

/** Asks who is in a room. */
@Service()
export class RoomUsersClient {
  private readonly http = inject(HttpService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  fetch(
    roomId: number,
    isForward = false,
    loader = true,
  ): Observable<{ data?: ChatRoomUsers } | null> {
    const user = this.shared.userData();
    // Spreading false adds no key, so with multi-site on, siteIds is absent rather than empty, as
    // the user's ids are outside forwarding.
    const hasSites = this.settings.isEnableConfig(ConfigKeys.enableMultiSite);
    return this.http.doGet({
      endpoint: ApiEndpoints.getRoomUsers,
      extraParams: {
        targetId: roomId,
        status: AppConstants.notRejected,
        includeArchivedUsers: true,
        ...(isForward && { tenantId: user?.tenantId, userid: user?.userId }),
        ...(!hasSites && { siteIds: AppConstants.configFalse }),
      },
      loader,
    });
  }
}
