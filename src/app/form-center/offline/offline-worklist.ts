import { Service, inject } from '@angular/core';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { RoutePaths } from '../../core/constants/route-paths';
import { Pages } from '../../core/helpers/pages';
import { HttpService } from '../../core/http/http-service';
import { toldIfUnanswered } from '../../core/interceptors/app-http-interceptor';
import { AuthService } from '../../core/session/auth-service';
import { LogoutService } from '../../core/session/logout-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { formWithPatient } from '../form-name';
import { type OfflineWorklistItem, offlineWorklistItem } from './offline-records';

interface OfflineFormSyncRequest {
  formId: OfflineWorklistItem['formId'];
  /** The saved field values, as JSON. */
  formData?: string | null;
  recipientId: string;
  /** The text "null" until a sync has made a draft. */
  draftId: number | string;
  eSignatureLogs?: string | null;
  admissionId?: string;
}

interface SyncAnswer {
  success?: boolean;
  data?: { draftID?: number | string; draftuniqueID?: number | string; message?: string };
}

/** The forms on the phone. Its actions answer whether the list has changed. */
@Service()
export class OfflineWorklist {
  private readonly auth = inject(AuthService);
  private readonly common = inject(CommonService);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly logout = inject(LogoutService);
  private readonly pages = inject(Pages);
  private readonly questions = inject(Questions);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly store = inject(PersistentService);

  private readonly syncing = new Set<number>();
  /** By its user and its id: the form whose sync has led to the sign-in. */
  private interrupted = '';

  /** Rejects when the store can't be read. */
  async load(siteIds: readonly number[] = []): Promise<OfflineWorklistItem[]> {
    return (await this.store.getOfflineForms(siteIds)).map(offlineWorklistItem);
  }

  async doSyncOfflineForm(entry: OfflineWorklistItem): Promise<boolean> {
    // A second tap would make a second draft, since the first one's id isn't stored yet.
    if (this.syncing.has(entry.id)) return false;
    this.syncing.add(entry.id);
    try {
      return await this.sync(entry);
    } catch {
      return this.storeFailed();
    } finally {
      this.syncing.delete(entry.id);
    }
  }

  /** Goes on, once its user has signed in, with the sync that found nobody signed in. */
  async goOnSyncing(): Promise<boolean> {
    // Where no server answered, the sign-in has led back here without one.
    if (!this.auth.isUserLoggedIn()) return false;
    const [user, id] = this.interrupted.split(' ');
    this.interrupted = '';
    if (!id || user !== this.userId()) return false;
    const record = await this.store.getOfflineFormData(Number(id));
    return !!record && this.doSyncOfflineForm(offlineWorklistItem(record));
  }

  async doDeleteOfflineForm(entry: OfflineWorklistItem): Promise<boolean> {
    const { formname: formName, patientName: patientDisplayName, patientDOB } = entry;
    const isConfirmed = await this.questions.ask({
      message: 'MESSAGES.DO_YOU_WANT_TOD_DELETE_THIS_FORM',
      params: { name: formWithPatient({ formName, patientDisplayName, patientDOB }) },
      deed: 'BUTTONS.DELETE',
    });
    if (!isConfirmed) return false;
    return this.store.deleteOfflineForm(entry.offlineFormId).then(
      () => true,
      () => this.storeFailed(),
    );
  }

  private async sync(entry: OfflineWorklistItem): Promise<boolean> {
    const page = this.pages.current;
    const record = await this.store.getOfflineFormData(entry.offlineFormId);
    if (!record) return true;
    if (this.leadsToSignIn(entry)) return false;
    const { admissionId } = entry;
    const answer = await this.failure.answerOf(
      this.http.doPost<SyncAnswer>({
        endpoint: ApiEndpoints.syncOfflineForm,
        contentType: 'form',
        parseToString: true,
        payload: {
          formId: entry.formId,
          formData: record.formData,
          recipientId: entry.recipient_id,
          draftId: record.draftId ?? 'null',
          eSignatureLogs: record.eSignatureLogs,
          ...(admissionId && this.settings.isMultiAdmissionsEnabled && { admissionId }),
        } satisfies OfflineFormSyncRequest,
        // Only the answer tells by which id the server would know the draft again.
        ...(!record.draftId && { context: toldIfUnanswered('ERROR_MESSAGES.FORM_MAY_BE_DRAFT') }),
      }),
    );
    if (!answer) return false;
    const { draftID, draftuniqueID, message } = answer.data ?? {};
    if (!answer.success) {
      if (this.leadsToSignIn(entry)) return false;
      this.failure.show(message);
      return false;
    }
    await this.store.updateOfflineFormDataSync(
      record.id,
      1,
      String(draftID),
      draftuniqueID?.toString(),
    );
    if (!page.isLeft()) void this.offerDrafts();
    return true;
  }

  /** Signed in without a network, the user may have no token, or one that is refused. */
  private leadsToSignIn({ id }: OfflineWorklistItem): boolean {
    if (!navigator.onLine || this.auth.isUserLoggedIn()) return false;
    this.interrupted = `${this.userId()} ${id}`;
    this.logout.askToSignIn();
    return true;
  }

  private userId(): string {
    return String(this.shared.userData()?.userId);
  }

  private async offerDrafts(): Promise<void> {
    const goesToDrafts = await this.questions.ask({
      header: 'MESSAGES.SYNC_FORM_SUCCESSFULLY_HEADER',
      message: 'MESSAGES.SYNC_FORM_SUCCESSFULLY',
      deed: 'BUTTONS.GOT_TO_DRAFTS',
      refusal: 'BUTTONS.CLOSE',
    });
    if (goesToDrafts) this.common.redirectToPage(RoutePaths.draftForms);
  }

  private storeFailed(): false {
    this.failure.show('ERROR_MESSAGES.OFFLINE_STORE_FAILED');
    return false;
  }
}
