import { inject } from '@angular/core';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { ActionButtonConfig } from '../../shared-ui/action-button/action-button-component';

/** Patients can ask their care team about what they see; the others get no button. */
export function injectNewChatButton(): ActionButtonConfig {
  return inject(TenantSettings).loggedUserIsPatient()
    ? { type: 'new-chat', iconCustom: false, buttonIcon: 'chatbox-ellipses', colorTheme: 'de-york' }
    : {};
}
