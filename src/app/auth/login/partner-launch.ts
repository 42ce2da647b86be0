import { DOCUMENT, Service, inject } from '@angular/core';
import { Params, Router } from '@angular/router';
import { Observable, map } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { signInFlags } from '../../core/constants/sign-in-flags';
import { PlatformInfo } from '../../core/device/platform-info';
import { isPresent } from '../../core/helpers/blank';
import { webAddress } from '../../core/helpers/web-address';
import { HttpService } from '../../core/http/http-service';
import { clientTime } from '../../core/session/client-time';
import { LogoutService } from '../../core/session/logout-service';
import { SessionTimeout } from '../../core/session/session-timeout';
import { TabSession } from '../../core/session/tab-session';
import { SocketService } from '../../core/socket/socket-service';
import { PartnerContext, PartnerLaunchKind } from '../../core/state/partner-context';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { NavController } from '../../core/ui/nav-controller';
import { LoginForm } from './login-form';
import {
  FormTypeRecord,
  PartnerReply,
  launchKind,
  partnerContext,
  partnerFormView,
} from './partner-context-rules';

interface PartnerSettings {
  harbrook_authorize: string;
  harbrook_clientId: string;
  harbrook_scope: string;
}

const selectDocument = `${RoutePaths.documentCenter}/select-document`;

/** Signs in whom a partner system sends here to handle a document or form of one patient. */
@Service()
export class PartnerLaunch {
  private readonly form = inject(LoginForm);
  private readonly http = inject(HttpService);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(BusyOverlay);
  private readonly platform = inject(PlatformInfo);
  private readonly router = inject(Router);
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly tabSession = inject(TabSession);
  private readonly window = inject(DOCUMENT).defaultView!;

  constructor() {
    // However the session ends, the next one on this page must not be taken for a partner's.
    inject(LogoutService).ended.subscribe(() => {
      this.shared.automaticLinkedItems.set(undefined);
      this.shared.harbrookUserData.set(undefined);
      this.shared.disableSideMenu.set(false);
    });
  }

  /**
   * Runs twice: when the partner opens the app, and when it has vouched for its user.
   * @param launch the query of the address that opened the login page
   */
  harbrookWorkflow(launch: Params): void {
    if (isPresent(launch['code'])) this.signIn(launch);
    // Asked once more, the partner would refuse once more, and so on.
    else if (isPresent(launch['error'])) this.refuse();
    else this.askPartner(launch);
  }

  private askPartner({ clientId }: Params): void {
    this.post<{ status?: number; message?: string; data?: PartnerSettings }>({
      action: 'config',
      externalId: clientId,
      client: this.socketId(),
    }).subscribe({
      next: ({ status, message, data }) => {
        if (Number(status) !== 1 || !data) {
          this.refuse(message);
          return;
        }
        const authorizeUrl = webAddress(data.harbrook_authorize);
        if (!authorizeUrl) {
          this.refuse();
          return;
        }
        const state = launchState();
        sessionStorage.setItem(signInFlags.partnerState, state);
        // The partner adds its answer to the address as it stands.
        const returnUrl = encodeURIComponent(`${this.window.location.href}&`);
        this.window.location.replace(
          `${authorizeUrl}?scope=${data.harbrook_scope}&response_type=code` +
            `&client_id=${data.harbrook_clientId}&state=${state}&redirect_uri=${returnUrl}`,
        );
      },
      error: () => this.refuse(),
    });
  }

  private signIn(launch: Params): void {
    const state = sessionStorage.getItem(signInFlags.partnerState);
    sessionStorage.removeItem(signInFlags.partnerState);
    if (!state || state !== launch['state']) {
      this.refuse();
      return;
    }
    const isForm = launchKind(launch) === PartnerLaunchKind.forms;
    this.post<PartnerReply>({
      categoryId: isForm ? launch['formId'] : launch['documentCategoryId'],
      type: launchKind(launch),
      patientMrn: launch['patientMRN'],
      externalId: launch['clientId'],
      ...clientTime(),
      client: this.socketId(),
      platform: this.platform.platformValue,
      code: launch['code'],
    }).subscribe({
      next: (reply) => {
        const isSignedIn = Number(reply.userStatus) === 1 && isPresent(reply.userId);
        if (!isSignedIn) this.refuse(reply.message);
        else if (isForm) this.openForm(reply as UserData, partnerContext(launch, reply));
        else void this.openDocument(reply as UserData, partnerContext(launch, reply));
      },
      error: () => this.refuse(),
    });
  }

  private async openDocument(user: UserData, context: PartnerContext): Promise<void> {
    this.openSession(user, context);
    await this.navigation.navigateRoot(selectDocument, { replaceUrl: true });
    // The document's page lowers the overlay; an organisation without documents leads elsewhere.
    if (this.router.url !== selectDocument) this.overlay.endStart('partner');
  }

  private openForm(user: UserData, context: PartnerContext): void {
    this.harbrookCheckFormType(user, context.formId).subscribe({
      next: ({ status, type, form_name: formName }) => {
        if (status !== AppConstants.active || !type) {
          this.refuse('MESSAGES.PARTNER_FORM_INACTIVE');
          return;
        }
        const ofForm = { ...context, formType: type, formName };
        this.openSession(user, ofForm);
        this.shared.disableSideMenu.set(true);
        this.overlay.endStart('partner');
        const state = { viewData: partnerFormView(ofForm) };
        void this.navigation.navigateRoot(RoutePaths.viewForms, { replaceUrl: true, state });
      },
      error: () => this.refuse(),
    });
  }

  /** The user has no session on this device yet, and gets none when the form can't be filled in. */
  private harbrookCheckFormType(user: UserData, formId?: string): Observable<FormTypeRecord> {
    const request = this.http.doPost<FormTypeRecord | null>({
      endpoint: ApiEndpoints.getFormTypeById,
      payload: { formId },
      headers: { 'Authentication-Token': user.authenticationToken },
      hasAuthToken: false,
    });
    return request.pipe(map((record) => record ?? {}));
  }

  private openSession(user: UserData, context: PartnerContext): void {
    this.tabSession.hold(user);
    this.shared.harbrookUserData.set(user);
    this.shared.automaticLinkedItems.set(context);
    this.shared.disableSideMenu.set(false);
    this.tabSession.admit();
    this.sessionTimeout.setSessionTimeoutTime();
  }

  private refuse(text = ''): void {
    this.overlay.endStart('partner');
    this.shared.disableSideMenu.set(false);
    this.form.fail(text || 'MESSAGES.PARTNER_LAUNCH_FAILED');
    // A reload must not launch once more with a code that is worth nothing now.
    void this.router.navigateByUrl(RoutePaths.login, { replaceUrl: true });
  }

  /** An answer with nothing in it is a refusal like any other. */
  private post<T extends object>(payload: object): Observable<Partial<T>> {
    const request = this.http.doPost<T | null>({
      endpoint: ApiEndpoints.chatWindowWrapperAuthenticateForgerok,
      payload,
      contentType: 'form',
      parseToString: true,
      hasAuthToken: false,
    });
    return request.pipe(map((reply): Partial<T> => reply ?? {}));
  }

  private socketId(): string {
    return this.socket.socket?.id ?? '';
  }
}

/** Partners know it as digits around a word. Those behind it are random, so nobody can guess it. */
function launchState(): string {
  const digits = crypto.getRandomValues(new Uint8Array(24));
  const random = Array.from(digits, (digit) => (digit % 15).toString(15)).join('');
  return `${(65536 * Date.now()).toString(15).slice(2)}Vorabel${random}`;
}
