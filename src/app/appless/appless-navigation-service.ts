/*
 * Opens the form, document or chat that a link names, or else the appless home page, and records
 * what the user did there. The flow of the link decides which item is meant. Forms and documents
 * are fetched first and opened only while pending; otherwise the status of a found item goes out
 * through appLessHomeNext before the home page opens. Navigation ends in open, which acts by
 * whether the home page is on show. History is sent without waiting for it.
 */
import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Observable, firstValueFrom } from 'rxjs';
import { ApiEndpoints } from '../core/constants/api-endpoints';
import { AppConstants } from '../core/constants/app-constants';
import { RoutePaths } from '../core/constants/route-paths';
import { signatureStatus } from '../core/constants/signature-status';
import { GraphqlService } from '../core/graphql/graphql-service';
import { getFilterDateRange } from '../core/helpers/filter-date-range';
import type { Id } from '../core/helpers/ids';
import { HttpService } from '../core/http/http-service';
import { logError } from '../core/http/log-error';
import { unseen } from '../core/interceptors/overlay-interceptor';
import { PermissionService } from '../core/permissions/permission-service';
import { SessionService } from '../core/session/session-service';
import type { DateRange } from '../core/state/date-filter';
import { BusyOverlay } from '../core/state/busy-overlay';
import { SharedService } from '../core/state/shared-service';
import { TenantSettings } from '../core/state/tenant-settings';
import { NavController } from '../core/ui/nav-controller';
import type { SignatureRequest } from '../document-center';
import {
  FormService,
  formWorklistQuery,
  type FormWorklistAnswer,
  type FormWorklistQuery,
  type FormWorklistRow,
} from '../form-center';
import type { Flow } from './link/flows';
import { viewDocumentPath, type LinkTarget } from './link/link-target';
import type { ApplessConfiguration } from './link/link.records';

export interface DirectNavigationContext extends ApplessConfiguration {
  appLessWorkFlow: Flow;
  notificationId?: string;
}

/** A worklist's row, or the little that a row of the downloads has. */
export interface OpenedForm {
  id?: Id;
  formId?: Id;
  form_id?: Id;
  formSubmissionId?: Id;
  form_submission_id?: Id | null;
}

export interface DocumentEvent {
  activityName: string;
  documentId?: Id;
  sender: Id;
  appLessWorkFlow: Flow;
  accessCodeSentMedium: string;
}

const {
  formPendingStatus,
  formCompletedStatus,
  formArchivedStatus,
  formCancelledStatus,
  formTypes,
} = AppConstants;
const homePath = `${RoutePaths.appLess}/home`;

/** Opens the items of a link's session, and records what its user did with them. */
@Service()
export class ApplessNavigationService {
  private readonly forms = inject(FormService);
  private readonly graphql = inject(GraphqlService);
  private readonly http = inject(HttpService);
  private readonly navCtrl = inject(NavController);
  private readonly overlay = inject(BusyOverlay);
  private readonly permissions = inject(PermissionService);
  private readonly router = inject(Router);
  private readonly session = inject(SessionService);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  /** Over the home page, which goes on following its lists; in place of the verification page. */
  private async open(
    { commands, state }: LinkTarget,
    skipLocationChange = true,
    queryParams?: object,
  ): Promise<void> {
    // Away from the home page, either the address stays as it was or the new one replaces the
    // link's entry in the history, so no entry is added.
    const extras = { state, skipLocationChange, queryParams };
    await (this.router.url === homePath
      ? this.navCtrl.navigateForward(commands, extras)
      : // Back leads to where the link was, and not to the link once more.
        this.navCtrl.navigateRoot(commands, { ...extras, replaceUrl: !skipLocationChange }));
  }

  /**
   * An item is opened directly only if the context asks for it and has the ids that its flow
   * needs. A document link with documentId 12 but no tenantId, for example, leads to the home
   * page.
   */
  handleDirectNavigationFromAppless(context: DirectNavigationContext): Promise<void> {
    const { appLessWorkFlow: flow, sendId, documentId, tenantId, chatRoomId } = context;
    if (context.navigateToApplessHome === AppConstants.NAVIGATE_TO_APPLESS_HOME) {
      if (flow === 'forms' && sendId) return this.handleDirectFormNavigation(sendId, context);
      if (flow === 'document' && documentId && tenantId) {
        return this.handleDirectDocumentNavigation(Number(documentId), Number(tenantId), context);
      }
      if (flow === 'message' && chatRoomId) return this.navigateToMessageChat(chatRoomId);
    }
    return this.navigateToApplessHome(context);
  }

  navigateToDocument(docNavData: { id: Id; senderTenant?: Id }): Promise<void> {
    return this.open({
      commands: [viewDocumentPath, docNavData.id, docNavData.senderTenant],
      state: { docNavData },
    });
  }

  async navigateToForm(
    entry: OpenedForm,
    formStatus: string,
    isEditable = false,
    keepsAddress = true,
  ): Promise<void> {
    // The submission's id may come under either name; the viewer gets it as form_submission_id. An
    // entry with formSubmissionId 7 and form_submission_id null is passed on with 7.
    const form = {
      ...entry,
      interactionChannel: AppConstants.appless,
      form_submission_id: entry.formSubmissionId ?? entry.form_submission_id,
    };
    // A viewer that is on show would be used again, with the last form in it.
    if (this.router.url.startsWith(RoutePaths.viewForms))
      await this.navCtrl.navigateBack(homePath, { animated: false });
    // The sources name the form's id differently, so the first name that has a value counts.
    const id = entry.id ?? entry.formId ?? entry.form_id;
    await this.open(
      { commands: [RoutePaths.viewForms], state: { viewData: { form }, formStatus, isEditable } },
      keepsAddress,
      { id },
    );
  }

  /**
   * A virtual user's address stays unchanged. For others, also when no user data is there, the
   * chat room's address is shown.
   */
  navigateToMessageChat(chatRoomId: Id): Promise<void> {
    this.session.applessMessagingFlow.set(true);
    return this.open(
      { commands: [RoutePaths.chatRoom, chatRoomId] },
      !!this.shared.userData()?.isVirtual,
    );
  }

  /**
   * The flag comes after the spread, so that no state passed in can unset it.
   */
  navigateToApplessHome(state: object): Promise<void> {
    return this.open(
      { commands: [homePath], state: { ...state, fromDirectNavigationFailure: true } },
      false,
    );
  }

  /**
   * Without a filter this asks for pending forms and sets no period.
   */
  getFormRequestPayload(filter?: {
    selectedDateOptions: number;
    dateRange: DateRange;
    completed?: boolean;
  }): FormWorklistQuery {
    return formWorklistQuery(
      {
        user: this.shared.userData() ?? { group: '' },
        isEnableConfig: (key) => this.tenant.isEnableConfig(key),
        userHasPermission: (name) => this.permissions.userHasPermission(name),
      },
      {
        formType: filter?.completed ? formTypes.completed : formTypes.pending,
        period: filter && getFilterDateRange(filter.selectedDateOptions, filter.dateRange),
      },
    );
  }

  /**
   * Turns the loader off; a caller that must keep the user waiting wraps the request in awaited.
   */
  fetchWorklist(
    extraParams: FormWorklistQuery,
    context?: HttpContext,
  ): Observable<FormWorklistAnswer | null> {
    return this.http.doGet({
      endpoint: ApiEndpoints.getMyFormWorklist,
      extraParams,
      loader: false,
      context,
    });
  }

  /**
   * Records nothing for other flows or without user data. Where the event names no document, the
   * one kept in SharedService is used.
   */
  saveApplessDocumentHistory({
    appLessWorkFlow,
    activityName,
    documentId,
    sender,
    accessCodeSentMedium,
  }: DocumentEvent): void {
    const user = this.shared.userData();
    if (appLessWorkFlow !== 'document' || !user) return;
    const payload = {
      activityName,
      documentId: documentId ?? this.shared.applessDocumentId() ?? '',
      sender,
      recipient: user.userId,
      senderName: '',
      recipientName: user.displayName,
      recipientEmail: user.userName,
      recipientPhoneNumber: user.mobile,
      recipientCountryCode: user.countryCode,
      sentDocumentVia: AppConstants.documentSignedMedium,
      accessCodeSentMedium,
    };
    // Downloads have an endpoint of their own; other activities go through GraphQL.
    this.record(
      activityName === AppConstants.documentActivityParams.documentDownload
        ? this.http.doPost({
            endpoint: ApiEndpoints.addDocumentHistory,
            payload,
            context: unseen,
          })
        : this.graphql.createDocumentActivity(payload, unseen),
    );
  }

  saveApplessFormHistory(formId: Id, sendId: Id): void {
    this.record(
      this.http.doPost({
        endpoint: ApiEndpoints.addFormHistory,
        payload: { sendId, formId },
        context: unseen,
      }),
    );
  }

  private async handleDirectFormNavigation(
    sendId: Id,
    context: DirectNavigationContext,
  ): Promise<void> {
    // A failed request leaves the answer undefined. If no row comes of it, the home page opens
    // with an error and no status goes out.
    const answer = await this.awaited(this.fetchWorklist({ sendId }));
    const [row] = this.forms.generalizeResponse(answer, formTypes.pending, formPendingStatus);
    // A form can be pending and yet withdrawn: with admin_archived "2", Number() gives 2, the form
    // isn't opened, and determineFormStatus reports it as cancelled. With 1 it is reported as
    // archived.
    if (row?.formStatus === formPendingStatus && ![1, 2].includes(Number(row.admin_archived))) {
      return this.navigateToForm(row, formPendingStatus);
    }
    if (row)
      this.shared.appLessHomeNext.next({
        type: 'FORM',
        id: row.form_id,
        message: '',
        status: determineFormStatus(row),
      });
    return this.navigateToApplessHome({ ...context, error: true });
  }

  private async handleDirectDocumentNavigation(
    documentId: number,
    senderTenant: number,
    context: DirectNavigationContext,
  ): Promise<void> {
    const answer = await this.awaited(
      this.graphql.getDocumentDetails<SignatureRequest>(documentId, senderTenant),
    );
    // No answer, no list and an empty list all end here as undefined, and lead to the home page
    // with an error.
    const request = answer?.data.signatureRequest?.[0];
    // The numbers come after the spread and replace the context's own documentId, which may be a
    // string.
    const state = { ...context, documentId, senderTenant };
    if (!request) return this.navigateToApplessHome({ ...state, error: true });
    const status = request.signatureStatus;
    if (status === signatureStatus.signaturePendingStatus) return this.navigateToDocument(request);
    // The document exists but is no longer pending, so the home page gets its status instead of an
    // error.
    this.shared.appLessHomeNext.next({ type: 'DOCUMENT', id: documentId, message: '', status });
    return this.navigateToApplessHome({ ...state, signatureStatus: status });
  }

  /** Nothing after a failure. */
  private awaited<T>(request: Observable<T>): Promise<T | undefined> {
    // The catch sits inside the overlay's promise, so that promise never rejects. A request that
    // ends without a value makes firstValueFrom reject, and so gives undefined too.
    return this.overlay.during(firstValueFrom(request).catch(() => undefined));
  }

  /**
   * Without an error handler, RxJS would throw a failure as an uncaught error; a lost history
   * entry must not disturb the user.
   */
  private record(request: Observable<unknown>): void {
    request.subscribe({ error: logError });
  }
}

/**
 * Completed wins over archived: a completed row with admin_archived 1 is still reported as
 * completed. Whatever is neither counts as cancelled, so call this only for rows that can't be
 * opened.
 */
function determineFormStatus(row: Pick<FormWorklistRow, 'formStatus' | 'admin_archived'>): string {
  if (row.formStatus === formCompletedStatus) return formCompletedStatus;
  return Number(row.admin_archived) === 1 ? formArchivedStatus : formCancelledStatus;
}
