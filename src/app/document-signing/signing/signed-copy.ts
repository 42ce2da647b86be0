/*
 * Copies a signed document to the filing center and reports the outcome as an activity. `prepare`
 * has to run before `file`: it starts the search for site and folder and keeps the promise, which
 * `file` awaits once the server's reply is there. Without `prepare`, or in another exchange mode,
 * `file` ends with neither copy nor report. A site found on the way is written to the shared user
 * data.
 */
import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { signatureStatus } from '../../core/constants/signature-status';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { UserSite } from '../../core/state/user-data';
import {
  FilingCenterCopy,
  getEsiFromExternalSystem,
  type SignatureRequest,
} from '../../document-center';
import { DocumentActivities } from '../page/document-activities';

/**
 * An empty folder means that no copy is made.
 */
interface Destination {
  siteId: number;
  folder: string;
}

/** Files a copy of a finished document, in clinics that exchange documents by the filing center. */
@Injectable()
export class SignedCopy {
  private readonly activities = inject(DocumentActivities);
  private readonly filing = inject(FilingCenterCopy);
  private readonly graphql = inject(GraphqlService);
  private readonly people = inject(PeopleGraphqlService);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  /**
   * Replaced by each `prepare`, so it belongs to the request prepared last.
   */
  private destination?: Promise<Destination>;

  /** Looks up the folder while the signer is busy. */
  prepare(request: SignatureRequest, row?: SignatureRequest): void {
    const mode = this.tenant.getConfigValue(ConfigKeys.documentExchangeMode);
    const isFiled = mode === AppConstants.documentExchangeFC;
    // Not awaited, so the caller goes on at once.
    this.destination = isFiled ? this.fetchDestination(request, row) : undefined;
  }

  /** Never rejects: the submission stands, whatever becomes of its copy. */
  async file(request: SignatureRequest, reply: SignatureRequest): Promise<void> {
    // A document in any other status, such as one that still waits for a signature, is not filed.
    if (reply.signatureStatus !== signatureStatus.signatureSignedStatus) return;
    const destination = await this.destination;
    if (!destination?.folder) return;
    const documentName = request.displayText.text;
    // A thrown error becomes its text here, so it is reported like a reason that `copy` returns.
    // Undefined stands for success.
    const failure = await this.copy(request, reply, destination).catch(String);
    const [name, description] = failure
      ? [
          ActivityNames.copiedSignedSignatureToFilingCenterError,
          ActivityNames.copiedSignedSignatureToFilingCenterErrorDes,
        ]
      : [
          ActivityNames.copiedSignedSignatureToFilingCenter,
          ActivityNames.copiedSignedSignatureToFilingCenterDes,
        ];
    const data = { reason: failure, documentId: reply.id, documentName };
    // The document's name also serves as the linkage id.
    this.activities.track(name, description, data, documentName);
  }

  /** Gives the reason when there is no copy. */
  private async copy(
    request: SignatureRequest,
    reply: SignatureRequest,
    destination: Destination,
  ): Promise<string | undefined> {
    const ofOwner = await this.filing.externalSystemOf(request.ownerId);
    // The `?? null` matters: `JSON.stringify(undefined)` gives undefined, which `file` would
    // report as a successful copy. With it, a lookup that finds nothing gives the reason "null".
    if (!ofOwner?.filenameExpression) return JSON.stringify(ofOwner ?? null);

    const { signatureByUsers: signer, document } = reply;
    // The first id that is not 0 or NaN wins: with no `associatedP` and a caregiver's patient 52
    // it is 52, and with neither it is the signer.
    const patientId =
      Number(reply.associatedP) || Number(request.caregiverAssociatePatient) || signer.userId;
    const ofPatient = await this.filing.externalSystemOf(patientId, request.admissionId);
    const esi = getEsiFromExternalSystem(ofPatient);
    if (!esi) return JSON.stringify(ofPatient ?? null);

    // The name follows `associatePatient` of the document, not the choice of `patientId` above.
    const [firstName = '', lastName = ''] = document.associatePatient
      ? [document.associatePatientFirstName, document.associatePatientLastName]
      : [signer.firstName, signer.lastName];
    const isCopied = await this.filing.copy({
      request: reply,
      isSigned: true,
      typeName: reply.type.name,
      patientName: { firstName, lastName },
      esi,
      ...destination,
    });
    return isCopied ? undefined : 'The filing center did not take it.';
  }

  private async fetchDestination(
    request: SignatureRequest,
    row?: SignatureRequest,
  ): Promise<Destination> {
    const patientId = this.patientOf(request);
    // The row's site goes before the request's. A site of 0 in the row and 14 in the request gives
    // 14; with neither, the site is looked up.
    const siteId =
      Number(row?.siteId || request.siteId) || (await this.fetchSiteIdForFolder(patientId));
    const isMultiSite = this.tenant.isEnableConfig(ConfigKeys.enableMultiSite);
    // With multiple sites the type's own folder is ignored, and the folder is asked for by site.
    const ofType = isMultiSite ? '' : request.type.fromFilingCenter;
    // Without a site there is nothing to ask by, so the folder stays as the type has it, possibly
    // empty.
    if (ofType || !siteId) return { siteId, folder: ofType };
    const typeId = row?.type?.id ?? request.type.id;
    const folder = await this.graphql.fetchSites(siteId, typeId, patientId, request.admissionId);
    return { siteId, folder: folder || '' };
  }

  /** For a request that names no site: the user's own, or that of the person whom they act for. */
  private async fetchSiteIdForFolder(patientId: number | undefined): Promise<number> {
    const { siteid, mySites = [] } = this.shared.userData() ?? {};
    // The list of sites helps only when it has a single entry; with two or more the choice would
    // be open, and the lookup by person follows.
    const own = Number(siteid) || (mySites.length === 1 && Number(mySites[0]?.id));
    // A failed lookup counts as no site.
    return own || (await this.fetchSiteListbyUserId(patientId).catch(() => 0));
  }

  private async fetchSiteListbyUserId(patientId: number | undefined): Promise<number> {
    const tenantId = this.shared.userData()?.crossTenantId;
    // The lookup needs both the other tenant and the person; 0 means no site to the callers.
    if (!tenantId || !patientId) return 0;
    const lookup = this.people.siteListByUserId<UserSite>(tenantId, patientId);
    const site = (await firstValueFrom(lookup)).data.siteListByUserId?.data?.[0];
    if (!site?.id) return 0;
    // Kept for the session, so the next request without a site finds `siteid` at once. A list of
    // sites that has entries is left as it is.
    this.shared.userData.update(
      (user) =>
        user && {
          ...user,
          siteid: String(site.id),
          mySites: user.mySites?.length ? user.mySites : [site],
        },
    );
    return Number(site.id);
  }

  /** For whom the user signs, if for another. A request that doesn't say is for the only one. */
  private patientOf({ caregiverAssociatePatient }: SignatureRequest): number | undefined {
    // Only the first associated person is looked at. If there is none, the result is undefined
    // even when the request names a patient.
    const [first] = this.shared.userData()?.associated_user ?? [];
    return Number(first && (caregiverAssociatePatient || first.userid)) || undefined;
  }
}
