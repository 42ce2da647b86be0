import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { Id } from '../../core/helpers/ids';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { MessageCenterService } from '../sending/message-center-service';
import type { ForwardBehaviourChoice } from './forward-behaviour-component';
import type { ForwardRecipient, ForwardSiteParams } from './forward-component';

export interface Forwarded {
  toId: Id;
  forwardUser: string;
  /** The forwarder is no longer a member of the chat. */
  hasLeft: boolean;
  /** What the thread's row says from now on. */
  messageForwarded: string;
}

const { removeForwarder, userPreference } = AppConstants.messageForwardingBehaviourOptions;

/** Hands a thread to a colleague: asks to whom and how, and sends it. */
@Service()
export class ForwardFlow {
  private readonly messages = inject(MessageCenterService);
  private readonly modals = inject(Modals);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);

  /**
   * Nothing when the user gives up or the server refuses, which the user is told. The thread's row
   * and the push to the recipient are the caller's.
   * @param thread its `siteId` is the patient's: only colleagues of that site are offered
   */
  async forward(thread: { chatroomId: Id; siteId?: Id }): Promise<Forwarded | undefined> {
    const { chatroomId } = thread;
    const siteId = Number(thread.siteId) || 0;
    const passSiteParams: ForwardSiteParams = { siteId, isDisabledSite: siteId !== 0 };
    const recipient = await this.modals.askUntilClosed<ForwardRecipient>({
      component: import('./forward-component').then((m) => m.ForwardComponent),
      label: 'TITLES.FORWARD',
      componentProps: { passSiteParams },
    });
    if (!recipient) return undefined;

    let rerouteBehaviour =
      this.settings.getConfigValue(ConfigKeys.messageForwardingBehaviour) ?? '';
    if (rerouteBehaviour === userPreference) {
      const choice = await this.modals.askUntilClosed<ForwardBehaviourChoice>({
        component: import('./forward-behaviour-component').then((m) => m.ForwardBehaviourComponent),
        label: 'TITLES.FORWARDING_BEHAVIOURS',
        cssClass: 'forward-behaviour-modal',
      });
      if (!choice) return undefined;
      rerouteBehaviour = choice.forwardBehaviour;
    }

    const { toId, fromUser: forwardUser } = recipient;
    const result = await this.messages.doForwardMessage({
      forwardData: { toId, forwardUser, chatroomId, rerouteBehaviour },
    });
    if (!result?.success) return undefined;
    const name = result.invitedUserInfo.displayName ?? forwardUser;
    return {
      toId,
      forwardUser,
      hasLeft: rerouteBehaviour === removeForwarder,
      messageForwarded: `${this.texts.translate('LABELS.FORWARDED_TO')} ${name}`,
    };
  }
}
