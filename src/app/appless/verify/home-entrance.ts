/*
 * Takes a link with a notification id from its settings to the page it is meant for. The settings
 * and the navigation service are fetched together, and a text in place of either ends the opening.
 * IdentityCheck then gets two callbacks, one to send a code and one to enter. Entering finds the
 * user by a login with the given fields or by the token kept on this device, and only a user leads
 * on to the session's setup and the navigation.
 */
import { DOCUMENT, Injectable, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { isBlank } from '../../core/helpers/blank';
import { AuthService } from '../../core/session/auth-service';
import { SessionService } from '../../core/session/session-service';
import { TabSession } from '../../core/session/tab-session';
import { BusyOverlay } from '../../core/state/busy-overlay';
import type { UserData } from '../../core/state/user-data';
import { Failures } from '../../core/ui/failures';
import type { ApplessNavigationService } from '../appless-navigation-service';
import { IdentityCheck } from '../identity/identity-check';
import { forgetIdentity } from '../identity/remembered-verification';
import { LinkActivities } from '../link/link-activities';
import { LinkClient, failureText } from '../link/link-client';
import { LinkSession } from '../link/link-session';
import type { ApplessConfiguration, IdentityValidationRequest } from '../link/link.records';
import { OpenedLink } from '../link/opened-link';
import type { NotificationLink } from '../link/read-link';
import { injectNavigationLoader } from './navigation-loader';

/** The way of a link with a notification id: through the home login to the home page or an item. */
@Injectable()
export class HomeEntrance {
  private readonly activities = inject(LinkActivities);
  private readonly auth = inject(AuthService);
  private readonly check = inject(IdentityCheck);
  private readonly client = inject(LinkClient);
  private readonly failures = inject(Failures);
  private readonly linkSession = inject(LinkSession);
  private readonly loadNavigation = injectNavigationLoader();
  private readonly location = inject(DOCUMENT).location;
  private readonly opened = inject(OpenedLink);
  private readonly overlay = inject(BusyOverlay);
  private readonly session = inject(SessionService);
  private readonly tab = inject(TabSession);

  async begin(link: NotificationLink): Promise<void> {
    // A failed request or download turns into a text, so neither stops the other, and the checks
    // below tell a loss from a result by its type.
    const [settings, navigation] = await Promise.all([
      this.client.fetchSettings(link).catch(failureText),
      this.loadNavigation(),
    ]);
    // Ended before the checks, so that the texts of a failed opening aren't left behind the
    // overlay.
    this.overlay.endStart('session');
    if (!settings || typeof settings === 'string') return this.opened.endWith(settings ?? '');
    if (typeof navigation === 'string') return this.opened.endWith(navigation);
    this.activities.trackAppLessMagicLinkAccess();
    this.opened.clinic.set(settings);
    await this.check.verifyAndShowValidations({
      settings,
      sendCode: (last) => this.client.sendCode(link, last),
      enter: async (fields, accessGranted) => {
        // The person's fields are joined with what the link and its settings know. The
        // notification id is needed again for the home address and the navigation.
        const request = { ...fields, userId: settings.userId ?? '', notificationId: link.id };
        // Granted access means there are no fields to log in with, so the kept token has to do.
        const user = await (accessGranted ? this.restore(settings) : this.logIn(request));
        if (user)
          await this.handleAppLessHomeSuccessfulVerification(settings, request, user, navigation);
      },
    });
  }

  /**
   * Gives the user or, after telling the check why, nothing. Nothing keeps the caller from
   * entering.
   */
  private async logIn(request: IdentityValidationRequest): Promise<UserData | undefined> {
    const reply = await this.failures.answerOf(this.auth.doLogin(request));
    // Only a reply with a user id counts as a login. Any other reply is a refusal with its
    // message, while no reply at all is reported as a lost call.
    if (!isBlank(reply?.userId)) return reply as UserData;
    if (reply) this.check.handleVerificationFailed(reply.message);
    else this.check.handleVerificationLost();
    return undefined;
  }

  /**
   * Takes up the token that an earlier entrance has kept. No token, or one whose session isn't the
   * link's user, forgets the remembered identity and loads the page anew. A thrown error ends with
   * a text instead.
   */
  private async restore({ userId }: ApplessConfiguration): Promise<UserData | undefined> {
    try {
      const token = localStorage.getItem(storageKeys.appLessHomeToken);
      if (token) {
        // The session call is handed no token, so the tab has to take it up first.
        this.tab.takeUp(token);
        const { response } = await this.session.getSessionData(true);
        // By now it may be that of somebody else who uses this device.
        if (response && response.userUuid === userId) return response;
        // Reached when the link names user A but the kept token opens the session of user B, or
        // none.
        this.session.resetSessionStorage();
      }
      // Has to come before the reload, or the next opening could be granted access again and end
      // up here once more.
      forgetIdentity();
      this.location.reload();
    } catch {
      this.opened.endWith('ERROR_MESSAGES.TECHNICAL_DIFFICULTY_TRY_AGAIN');
    }
    return undefined;
  }

  private async handleAppLessHomeSuccessfulVerification(
    { navigateToApplessHome, sendId, documentId, tenantId, chatRoomId }: ApplessConfiguration,
    request: IdentityValidationRequest,
    user: UserData,
    navigation: ApplessNavigationService,
  ): Promise<void> {
    const appLessWorkFlow = this.opened.link.flow;
    this.session.applessMessagingFlow.set(false);
    this.linkSession.setupUserData(user);
    this.linkSession.admit();
    // Only a link takes it up again. The app itself opens for whose device this is.
    localStorage.setItem(storageKeys.appLessHomeToken, user.authenticationToken);
    // Encoding keeps the id one query value: 'a&b' becomes 'a%26b' and doesn't start a second
    // parameter.
    this.linkSession.openHome(
      `${RoutePaths.appLess}?id=${encodeURIComponent(request['notificationId'])}`,
    );
    this.check.setTokenVerifiedData(user.userUuid ?? '');
    // The history belongs to documents only, and it takes the id as a number: '42' is saved as 42.
    if (documentId) {
      navigation.saveApplessDocumentHistory({
        activityName: AppConstants.applessLinkClickedByRecipient,
        documentId: Number(documentId),
        sender: user.userId,
        appLessWorkFlow,
        accessCodeSentMedium: AppConstants.accessCodeSentMedium.email,
      });
    }
    // The history keeps a page's state, so the birth date and the code stay out of it.
    const { userId, notificationId } = request;
    await navigation.handleDirectNavigationFromAppless({
      userId,
      notificationId,
      appLessWorkFlow,
      navigateToApplessHome,
      sendId,
      documentId,
      tenantId,
      chatRoomId,
    });
  }
}
