import { Injectable, computed, inject } from '@angular/core';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';

/** What this user may do in a room. The signals follow settings and privileges that are pushed. */
@Injectable()
export class RoomSwitches {
  private readonly permissions = inject(PermissionService);
  private readonly settings = inject(TenantSettings);
  private readonly user = inject(SharedService).userData();

  readonly isPatient = this.settings.loggedUserIsPatient();
  readonly isPartner = this.settings.loggedUserIsPartner();
  readonly showChatFilterOption = !this.isPatient;
  readonly showVideoCallFeature =
    !this.isPatient &&
    this.settings.isEnableConfig(ConfigKeys.enableVideoChat) &&
    this.permissions.userHasPermission(Privileges.activateVideoChat);

  /** Somebody without an account, let in by a link: this room is all there is for them. */
  readonly isGuest = !!this.user?.appLessSession && !!this.user.isVirtual;
  /** A guest's way leads to a page of their own, if there is one. The app's home is nothing for them. */
  readonly showBackButton = !this.isGuest || this.settings.isAppLessHomeLoggedIn();

  readonly applessMessaging = this.whileOn(ConfigKeys.enableApplessMessaging);
  readonly enableFlagging = this.whileOn(ConfigKeys.enableMessageFlagging);
  readonly toggleTranslate = this.whileOn(ConfigKeys.toggleChatTranslation);
  readonly chatAutoTranslate = this.whileOn(ConfigKeys.chatAutoTranslate);
  readonly allowPatientToChat24Hour = this.whileOn(ConfigKeys.workingHour);

  readonly enableSign = computed(() => this.permissions.userHasPermission(Privileges.signMessage));
  readonly enableTagging = computed(
    () =>
      this.settings.isEnableConfig(ConfigKeys.enableMessageTagging) &&
      this.permissions.userHasPermission(Privileges.tagMessage),
  );
  readonly showInviteFeature = this.forStaffWith(Privileges.inviteToChat);
  readonly showForwardFeature = this.forStaffWith(Privileges.messageForwarding);

  private whileOn(key: ConfigKeys) {
    return computed(() => this.settings.isEnableConfig(key));
  }

  private forStaffWith(privilege: Privileges) {
    return computed(() => !this.isPatient && this.permissions.userHasPermission(privilege));
  }
}
