/*
 * Gathers the state of the page into one description, sends it with the file and acts on the
 * reply. The folder of the document's site is looked up alongside, and the two answers are awaited
 * as a pair. A stop, a failed call and a reply without a request each end in the failure service.
 * A good reply leads to the filing exit when the type needs no signature, and otherwise to the
 * design view, which gets its data as navigation state.
 */
import { Injectable, inject } from '@angular/core';
import { Observable, forkJoin } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { HttpService } from '../../core/http/http-service';
import { untold } from '../../core/interceptors/app-http-interceptor';
import type { DraftState } from '../../core/session/guarded-history';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { NavController } from '../../core/ui/nav-controller';
import type { DesignViewState, DocDeliveryDetails, SignatureRequest } from '../records';
import { ChosenPeople } from '../select-document/chosen-people';
import { HeldDocument } from '../select-document/held-document';
import { RequestDraft } from '../select-document/request-draft';
import { UnsentChoices } from '../select-document/unsent-choices';
import { FiledOnce } from './filed-once';
import { FilingExit, type Filing } from './filing-exit';
import { argsForGql, withChannel, type Description } from './meta-data';
import { setPatientPrePopulatedData } from './prefill';
import { UploadFailure } from './upload-failure';
import { whileStaying } from './while-staying';

/** Creates the request, and goes on to the design view or files the document. */
@Injectable()
export class DocumentUpload {
  private readonly draft = inject(RequestDraft);
  private readonly failure = inject(UploadFailure);
  private readonly filedOnce = inject(FiledOnce);
  private readonly filingExit = inject(FilingExit);
  private readonly graphql = inject(GraphqlService);
  private readonly held = inject(HeldDocument);
  private readonly http = inject(HttpService);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(BusyOverlay);
  private readonly people = inject(ChosenPeople);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);
  private readonly unsent = inject(UnsentChoices);

  /** Ends once the page has been left, or the user told why not. */
  async documentUpload(
    stay: AbortSignal,
    externalIdentityDetails?: Filing['externalIdentityDetails'],
  ): Promise<void> {
    // The description is taken before the wait, so the failure texts and the filing speak of what
    // was sent. Without a sender or a document the method ends silently.
    const sent = this.describe();
    if (!sent) return;
    const siteId = this.filingSiteId();
    // The pair arrives only when both parts have completed, and an error in either one is an error
    // of the whole, handled below as unanswered.
    const work = forkJoin([this.send(sent), this.fetchDefaultFolder(siteId)]);
    let answers: [DocDeliveryDetails | null, string] | undefined;
    try {
      answers = await this.overlay.during(whileStaying(work, stay));
    } catch (error) {
      void this.failure.handleUnanswered(sent.type.name, error);
      return;
    }
    // No answers and no error means that the sending was stopped; an empty reply would still come
    // as null within the pair. The failure text names the patient, or the recipient where no
    // patient was chosen.
    if (!answers) {
      const { patient, recipient } = this.people.choices();
      this.failure.handleStopped(sent, patient?.text ?? recipient?.text);
      return;
    }

    const [reply, siteFolder] = answers;
    const request = reply?.gqlResp;
    // A reply that carries both a request and an error counts as failed. An empty gqlError gives
    // way to msg, and a null reply leaves the message undefined.
    if (!request || reply.gqlError) {
      void this.failure.handleFileUploadError(sent.type.name, reply?.gqlError || reply?.msg);
    } else if (sent.type.sendDocumentWithoutSignature) {
      // Forgotten before the filing exit takes over, so that the document just sent no longer
      // counts as unsaved input.
      this.unsent.forget();
      // With several sites the looked-up folder holds even when it is empty; the folder in the
      // reply is used only for a tenant without them.
      const folder = this.draft.enableMultiSite ? siteFolder : request.type?.fromFilingCenter;
      await this.filingExit.finish(request, sent, { folder, siteId, externalIdentityDetails });
    } else {
      await this.redirectToPage(request, sent, reply);
    }
  }

  private describe(): Description | undefined {
    const { draft, people } = this;
    const [sender, document] = [this.shared.userData(), this.held.document()];
    if (!sender || !document) return undefined;
    const partner = this.shared.automaticLinkedItems();
    const patientsWorkflow = this.tenant.getConfigValue(ConfigKeys.defaultPatientsWorkflow);
    const hasAlternateContacts = patientsWorkflow === AppConstants.workflowAlternateContact;
    const data = people.data();
    // The prefilled part is spread first, so the fields named below win over any of the same name.
    // The recipient isn't named below, so it can come only from that part. Recipients of the
    // completed document become one text: ids 4 and 9 give "4,9", and no choice gives an empty
    // text.
    return {
      ...setPatientPrePopulatedData(data, hasAlternateContacts, partner),
      sender,
      type: draft.enableApplessMode
        ? withChannel(draft.documentType, people.interactionMethod())
        : draft.documentType,
      document,
      text: this.held.requestText(),
      patient: data.patient,
      associate: data.associate,
      admissionId: people.admissionId(),
      siteIds: people.selectedSite,
      completedDocumentRecipients: people.choices().copies?.value.join() ?? '',
      externalDocumentId: partner?.externalDocumentId,
      hasDocumentManagement: draft.enableDocumentManagement,
      patientsWorkflow,
    };
  }

  private filingSiteId(): number {
    const { selectedSite } = this.people;
    // A single selected site [7] gives 7. With [7, 8] the patient's site decides, so a siteId of
    // "12" gives 12. Without a usable one, Number yields NaN and the result is 0, which stands for
    // no known site.
    const onlySite = selectedSite.length === 1 && selectedSite[0];
    return onlySite || Number(this.people.data().patient?.siteId) || 0;
  }

  /** The outgoing folder of the document's site. The filing center's chooser has found its own. */
  private async fetchDefaultFolder(siteId: number): Promise<string> {
    const { draft } = this;
    // A file from the filing center already has its folder in the draft. A picked file must not
    // get that folder, because it may be left over from an earlier choice.
    if (this.held.selectedDocument()) return draft.defaultFilingCenterFolder;
    const mode = this.tenant.getConfigValue(ConfigKeys.documentExchangeMode);
    const hasSiteFolders = draft.enableMultiSite && mode === AppConstants.documentExchangeFC;
    // Without site folders, or with site 0, the empty folder is returned and no request is made.
    if (!hasSiteFolders || !siteId) return '';
    const { id } = draft.documentType;
    const folder = await this.graphql.fetchSites(siteId, id, undefined, this.people.admissionId());
    return folder || '';
  }

  /**
   * Only builds the upload; the forkJoin in documentUpload subscribes to it.
   */
  private send(sent: Description): Observable<DocDeliveryDetails | null> {
    const file = this.held.selectedDocument();
    // A partner names its file by the path, whatever the tenant keeps its own files in.
    const byId = sent.hasDocumentManagement && file?.fileId !== undefined;
    // The field follows the origin of the file: 'file' for picked files, 'fileId' for a chosen one
    // that has an id under document management, and 'url' for the rest. A file with id 12 in a
    // tenant without document management therefore goes by its path.
    const upload = this.http.fileUpload<DocDeliveryDetails | null>({
      endpoint: ApiEndpoints.proofOfDeliveryMultipleUpload,
      payload: {
        documentFile: file?.path ?? this.held.galleryFile(),
        fileId: file?.fileId,
        sendDocumentStatus: sent.type.sendDocumentWithoutSignature,
        argsForGql: argsForGql(sent),
      },
      field: !file ? 'file' : byId ? 'fileId' : 'url',
      socketId: this.shared.socketClientId(),
      page: 'docUpload',
      loader: false,
      context: untold,
    });
    // Only documents that need no signature pass through FiledOnce, which gets the description
    // along with the upload.
    return sent.type.sendDocumentWithoutSignature ? this.filedOnce.send(sent, upload) : upload;
  }

  private async redirectToPage(
    document: SignatureRequest,
    { sender, recipient, type }: Description,
    docDeliveryDetails: DocDeliveryDetails,
  ): Promise<void> {
    const { held, people } = this;
    const data = people.data();
    // Compares object identity, not ids. If the recipient was the last person selected, the
    // prepared recipient of the description is handed on; otherwise the person selected last goes
    // as is.
    const isRecipientLast = people.selectedRecipient === data.recipient;
    // People and names are read from the services again after the wait, while the type and the
    // prepared recipient come from the description. In data, that recipient replaces the raw one.
    // A partner's launch has no navigation state, so the type takes its place as selectDocument.
    const state: DesignViewState & DraftState = {
      isDraft: true,
      folder: {
        document,
        senderTenant: sender.tenantId,
        selectedFileDetails: {
          documentDisplayText: held.documentDisplayText(),
          originalFileName: held.selectedDocument()?.name,
          isFileFromGallery: !held.selectedDocument(),
        },
        recipientDetails: isRecipientLast ? recipient : people.selectedRecipient,
        data: { ...data, recipient, documentName: held.documentName() },
        docDeliveryDetails,
        vorabelInteractionChannnel: people.interactionMethod(),
        patientText: people.choices().patient?.text,
      },
      selectDocument: this.draft.selectDocState ?? type,
    };
    // The page's leadsOnTo compares with this same address, so a change of the segments has to be
    // made there too.
    await this.navigation.navigateForward([RoutePaths.documentCenter, 'view-document'], { state });
  }
}
