/*
 * Assembles a `JoinRecord` from the user data, one tenant setting, and the platform and device.
 * Everything is read anew on each call, so a record reflects the session as it is then; sending it
 * is left to the caller.
 */
import { Service, inject } from '@angular/core';
import { ConfigKeys } from '../../core/constants/config-keys';
import { DeviceInfoService } from '../../core/device/device-info-service';
import { PlatformInfo } from '../../core/device/platform-info';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { JoinRecord } from './message.records';

/** How the signed-in user asks to be let into a room. */
@Service()
export class JoinRecords {
  private readonly device = inject(DeviceInfoService);
  private readonly platform = inject(PlatformInfo);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /** @param component a value of `eventSourceComponent` */
  create(roomId: number, component: string): JoinRecord | undefined {
    // Without user data the `&&` below gives undefined instead of a half-filled record, so callers
    // must be ready for none. Room 7 goes out as the string "7", and `eventSource` is JSON text
    // within the record, to be parsed separately.
    const user = this.shared.userData();
    return (
      user && {
        user: user.userId,
        room: String(roomId),
        name: user.displayName,
        avatar: user.profileImageThumbUrl,
        vorabelRole: user.group,
        patientReminderCheckingType: this.settings.getConfigValue(
          ConfigKeys.patientReminderCheckingType,
        ),
        sites: user.mySites,
        tenantId: user.tenantId,
        tenantKey: user.tenantKey,
        tenantName: user.tenantName,
        eventSource: JSON.stringify({
          environment: this.platform.platformValue,
          device: this.device.getDeviceType(),
          component,
        }),
      }
    );
  }
}
