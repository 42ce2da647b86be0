import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { ServerPaths } from '../../core/constants/server-paths';
import { setDocFilename } from '../../core/documents/doc-filename';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import type { Id } from '../../core/helpers/ids';
import { parseJsonDeep } from '../../core/helpers/json';
import { unseen } from '../../core/interceptors/overlay-interceptor';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { SignatureRequest } from '../records';

/** One of the clinic's other systems, with the id by which it knows a person. */
export interface ExternalSystem {
  identifierValue?: string | null;
  filenameExpression?: string | null;
}

export interface CopyRequest {
  request: Pick<SignatureRequest, 'id' | 'ownerId' | 'displayText' | 'exchangeData'> &
    Partial<
      Pick<SignatureRequest, 'associatedP' | 'caregiverAssociatePatient' | 'signatureByUsers'>
    > & {
      document: { displayText: string };
      type: { fileSavingFormatText: string };
    };
  /** False for a document that was sent without signature. */
  isSigned: boolean;
  typeName: string;
  patientName: { firstName: string; lastName: string };
  folder: string;
  siteId: number;
  /** The patient's id in the outside system. Without it, it is looked up. */
  esi?: string;
  admissionId?: string;
}

export function getEsiFromExternalSystem(system: ExternalSystem | undefined): string {
  return system?.identifierValue ?? '';
}

/** Puts the PDF of a finished request into an outgoing folder, where other systems fetch it. */
@Service()
export class FilingCenterCopy {
  private readonly graphql = inject(GraphqlService);
  private readonly people = inject(PeopleGraphqlService);
  private readonly tenant = inject(TenantSettings);

  /** The first outside system, as it knows this person. Throws when the look-up fails. */
  async externalSystemOf(userId: Id, admissionId?: string): Promise<ExternalSystem | undefined> {
    const query = this.people.getExternalSystemsByPatient<ExternalSystem>(
      Number(userId),
      admissionId,
    );
    const { data } = await firstValueFrom(query.valueChanges);
    return data.getSessionTenant?.externalSystems?.[0];
  }

  /** Whether the copy was made; never rejects. */
  async copy(copy: CopyRequest): Promise<boolean> {
    const { request, typeName, patientName: associatePatient } = copy;
    try {
      const esi =
        copy.esi ??
        getEsiFromExternalSystem(await this.externalSystemOf(patientOf(request), copy.admissionId));
      const name = setDocFilename({ resultDocument: request, esi, typeName, associatePatient });
      const exchangeData = request.exchangeData ?? '';
      await firstValueFrom(
        this.graphql.copyToFilingCenterAfterSignature(
          {
            fileUrlDownload: pdfUrl(copy),
            fileTargetNameUpdated: name,
            ownerIdCopyFilingCenter: Number(request.ownerId),
            exchangeData: JSON.stringify(parseJsonDeep(exchangeData) || exchangeData),
            folderNameCopyFilingCenter: copy.folder,
            enableMultisite: this.tenant.isEnableConfig(ConfigKeys.enableMultiSite),
            siteId: copy.siteId,
          },
          unseen,
        ),
      );
      return true;
    } catch {
      return false;
    }
  }
}

/** A patient who is the recipient, or has somebody act for them, is not named as the associated one. */
function patientOf({
  associatedP,
  caregiverAssociatePatient,
  signatureByUsers,
}: CopyRequest['request']): Id {
  return Number(associatedP) || Number(caregiverAssociatePatient) || signatureByUsers?.userId || 0;
}

function pdfUrl({ request: { id, ownerId, document }, isSigned }: CopyRequest): string {
  const { writableFilePath, documentSignedpdfPath } = ServerPaths;
  const name = isSigned ? `${document.displayText}-${id}` : document.displayText;
  const folder = environment.apiServer + writableFilePath + ownerId + documentSignedpdfPath;
  return `${folder}${name}.${AppConstants.documentTypes.pdf}`;
}
