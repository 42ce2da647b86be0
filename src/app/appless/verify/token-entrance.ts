/*
 * Takes a link with a token through its check, the person's verification and on to the page of its
 * item. An accepted reply fills the session, and what the later steps need travels in a Holder.
 * IdentityCheck gets the settings and two callbacks, one to send a code and one to enter. Unless
 * access is already granted, entering first has the server validate the given fields, and what
 * that answer adds is merged into the first reply. Only then is the session admitted and the item
 * opened. A refused token or a lost download ends with a text.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { storageKeys } from '../../core/constants/storage-keys';
import { isBlank } from '../../core/helpers/blank';
import { SessionService } from '../../core/session/session-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { UserData } from '../../core/state/user-data';
import { Failures } from '../../core/ui/failures';
import { NavController } from '../../core/ui/nav-controller';
import type { ApplessNavigationService } from '../appless-navigation-service';
import { IdentityCheck } from '../identity/identity-check';
import { LinkActivities } from '../link/link-activities';
import { LinkClient, type CodeReply } from '../link/link-client';
import { linkRefusal } from '../link/link-refusal';
import { LinkSession } from '../link/link-session';
import { codeChannel, tokenLinkSettings, type CodeChannel } from '../link/link-settings';
import { downloadEndpoint, linkTarget } from '../link/link-target';
import type { IdentityValidationRequest, VerificationReply } from '../link/link.records';
import { OpenedLink } from '../link/opened-link';
import type { TokenLink } from '../link/read-link';
import { showsMessage } from '../link/verification-reply';
import { injectNavigationLoader } from './navigation-loader';

/**
 * What is known once the token has been accepted. Entering works on a copy with a completed reply,
 * so the holder used for sending codes stays as it was.
 */
interface Holder {
  link: TokenLink;
  reply: VerificationReply;
  user: UserData;
  channel: CodeChannel;
  /** Only a document keeps a history of its link. */
  history?: Pick<ApplessNavigationService, 'saveApplessDocumentHistory'>;
}

/** The way of a link with a token: from its check to the page of its item. */
@Injectable()
export class TokenEntrance {
  private readonly activities = inject(LinkActivities);
  private readonly check = inject(IdentityCheck);
  private readonly client = inject(LinkClient);
  private readonly failures = inject(Failures);
  private readonly linkSession = inject(LinkSession);
  private readonly loadNavigation = injectNavigationLoader();
  private readonly navCtrl = inject(NavController);
  private readonly opened = inject(OpenedLink);
  private readonly overlay = inject(BusyOverlay);
  private readonly router = inject(Router);
  private readonly session = inject(SessionService);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  async oldAppLessFlow(link: TokenLink): Promise<void> {
    const { flow } = link;
    const { verificationMessage } = this.opened;
    // Only for this opening: the new session begins with an empty store.
    const wantsCode = sessionStorage.getItem(storageKeys.applessWantsCode) !== null;
    const isMessage = flow === 'message';
    this.session.applessMessagingFlow.set(isMessage);
    // A message link keeps the overlay until its token has been checked. The other flows drop it
    // here, so the text set below can be read meanwhile.
    if (isMessage) this.overlay.beginStart('session');
    else this.overlay.endStart('session');
    verificationMessage.set(
      isMessage
        ? 'VALIDATION_MESSAGES.APPLESS_MESSAGE_TOKEN_VALIDATE_LINK'
        : 'VALIDATION_MESSAGES.APPLESS_TOKEN_VERIFICATION',
    );
    this.activities.trackAppLessMagicLinkAccess();

    // Only a document waits for the navigation service. For the other flows history is undefined,
    // which isn't a text and so passes the check for a lost download.
    const [reply, history] = await Promise.all([
      this.client.checkToken(link),
      flow === 'document' ? this.loadNavigation() : undefined,
    ]);
    this.overlay.endStart('session');
    // A text stands for a failed call, an object for the server's reply. Both end here unless the
    // reply is accepted, before anything of it reaches the session.
    if (typeof reply === 'string' || !isAccepted(reply)) return this.handleError(link, reply);
    if (typeof history === 'string') return this.handleError(link, history);

    const user = this.linkSession.setupUserData(reply.userData as UserData);
    this.session.tokenData.set(reply.tokenData);
    if (flow === 'document') this.shared.applessDocumentId.set(reply.documentId);
    if (isMessage)
      verificationMessage.set('VALIDATION_MESSAGES.APPLESS_MESSAGE_TOKEN_VALIDATE_SESSION');

    const holder = { link, reply, user, history, channel: codeChannel(flow, reply, user) };
    // The reply and the mark read above are each enough to demand a code: if the server asks for
    // none but the mark is there, a code is still required.
    await this.check.verifyAndShowValidations({
      settings: tokenLinkSettings(flow, user, holder.channel, (key) =>
        this.tenant.getSiteTenantConfigValue(key),
      ),
      isCodeRequired: reply.isCodeRequired || wantsCode,
      sendCode: (last) => this.handleAppLessVerification(holder, last),
      enter: async (request, accessGranted) => {
        // Granted access gives an empty object, which is truthy and lets the entrance go on with
        // the reply as it is. Only undefined, a refused or lost validation, stops it.
        const details = accessGranted ? {} : await this.pass(link, request);
        if (details)
          await this.handleSuccessfulVerification(
            { ...holder, reply: { ...reply, ...details } },
            request,
          );
      },
    });
  }

  /**
   * The person gets the message, while the report is for tracking. Some refusals have none, and
   * these aren't tracked. The name is optional because a token may be refused before any user is
   * known.
   */
  private handleError(link: TokenLink, reply: VerificationReply | string): void {
    const { message, report } = linkRefusal(link, reply);
    this.opened.endWith(message);
    if (report !== undefined)
      this.activities.trackErrorLogin(report, this.shared.userData()?.displayName);
  }

  /**
   * Sends a code by the channel chosen for this link and tracks the step. Without a last session
   * id the sending counts as the app's own, with one as the user's.
   */
  private async handleAppLessVerification(
    { link, user, channel, history }: Holder,
    lastSessionId?: string,
  ): Promise<CodeReply> {
    const { throughApp, throughUser } = AppConstants.documentActivityParams;
    const sendMedium = lastSessionId === undefined ? throughApp : throughUser;
    const sendThrough = channel.otpThroughMobile ? ActivityNames.mobile : ActivityNames.email;
    const data = { username: user.userName, sendMedium, sendThrough };
    // With no number or address there is nowhere to send to. The answer has the form of a failed
    // sending, so the check needs no case of its own for it.
    if (!channel.value) {
      this.activities.trackStep(ActivityNames.applesstokenSendCodeFailDes, data);
      const message = channel.otpThroughMobile
        ? 'VALIDATION_MESSAGES.APPLESS_MOBILE_MISSING_MESSAGE'
        : 'VALIDATION_MESSAGES.APPLESS_EMAIL_MISSING_MESSAGE';
      return { status: false, message };
    }
    this.activities.trackStep(ActivityNames.applesstokenSendCodeDes, data);
    // Not awaited yet, so the history entry is made while the request is running and doesn't
    // depend on its outcome.
    const sending = this.client.sendCode(link, lastSessionId);
    history?.saveApplessDocumentHistory({
      activityName: sendMedium,
      sender: '',
      appLessWorkFlow: link.flow,
      accessCodeSentMedium: channel.medium,
    });
    return sending;
  }

  /** Nothing after a refusal, else what was kept back until now. */
  private async pass(
    link: TokenLink,
    request: IdentityValidationRequest,
  ): Promise<Pick<VerificationReply, 'formDetails' | 'completedFileName'> | undefined> {
    const answer = await this.failures.answerOf(this.client.validateIdentity(link, request));
    // An answer without a true status is a refusal and brings its message. No answer at all says
    // nothing about the fields, so it is reported as lost instead.
    if (!answer?.status) {
      if (answer) this.check.handleVerificationFailed(answer.message);
      else this.check.handleVerificationLost();
      return undefined;
    }
    const { userData, formDetails, completedFileName } = answer;
    // Has to happen before the caller goes on, since the next step admits the session and reads
    // the shared user data.
    if (userData) this.linkSession.complete(userData);
    // Missing details are left out, not set to undefined. The caller spreads this over the first
    // reply, where { formDetails: undefined } would wipe out the details already there.
    return { ...(formDetails && { formDetails }), ...(completedFileName && { completedFileName }) };
  }

  private async handleSuccessfulVerification(
    holder: Holder,
    request: IdentityValidationRequest,
  ): Promise<void> {
    const {
      link: { flow },
      reply,
      user,
      channel,
    } = holder;
    this.linkSession.admit();
    // Relatives know a birth date too, and a remembered device may be shared.
    if ('otp' in request) {
      holder.history?.saveApplessDocumentHistory({
        activityName: AppConstants.applessVerificationSuccessName,
        sender: user.userId,
        appLessWorkFlow: flow,
        accessCodeSentMedium: channel.medium,
      });
    }
    this.check.setTokenVerifiedData(channel.value);
    this.activities.trackStep(ActivityNames.applessNavigationInitiated, { appLessWorkFlow: flow });
    // A source without an endpoint is tracked but doesn't end the way here: the target is still
    // worked out and opened below.
    if (flow === 'download' && !downloadEndpoint(reply.sourceId)) {
      this.activities.trackStep(ActivityNames.applessInvalidSourceIdDes, {
        sourceId: reply.sourceId,
      });
    }
    const { commands, state } = linkTarget(flow, reply, request);
    const hasNoAccount = !!this.shared.userData()?.isVirtual;
    // Only a message for a person with an account changes the address. A document, or a message
    // for a virtual user, leaves the link in the address bar, so a reload opens the link again.
    const skipLocationChange = flow !== 'message' || hasNoAccount;
    // By now the servers have told whether the session opens it. The app's own home is nothing for them.
    const hasOwnPage =
      this.tenant.loggedUserIsPatient() && this.tenant.isEnableConfig(ConfigKeys.enableApplessHome);
    // Read before the navigation, while the router's address is still that of the link.
    if (flow === 'message' && hasNoAccount && hasOwnPage)
      this.linkSession.openHome(this.router.url);
    await this.navCtrl.navigateRoot(commands, { state, skipLocationChange });
  }
}

/**
 * All four conditions must hold: user id 'u1' with a blank tenant id is refused, even if user data
 * is there. The caller relies on this when it takes the user data as given.
 */
function isAccepted({ status, userId, tenantId, userData }: VerificationReply): boolean {
  return status !== showsMessage && !isBlank(userId) && !isBlank(tenantId) && !!userData;
}
