import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { OfflineFormStatus } from '../../core/constants/app-constants';
import { isBlank, isPresent } from '../../core/helpers/blank';
import { isSameId } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { PersistentService } from '../../core/storage/persistent-service';

/** A form on the phone whose answers may have been uploaded as a draft. */
export interface UploadedForm {
  offlineFormId?: number;
  draftuniqueID?: string | number | null;
  status?: string | null;
}

interface DraftStatusReply {
  data?: { draftId?: string | number; status?: string | null }[];
}

/** Learns what became of drafts that were uploaded from the phone. */
@Service()
export class DraftStatuses {
  private readonly http = inject(HttpService);
  private readonly store = inject(PersistentService);

  /** The forms to ask about: a submitted one stays so. */
  unsettled(forms: readonly UploadedForm[]): readonly UploadedForm[] {
    return forms.filter(
      ({ draftuniqueID, status }) =>
        isPresent(draftuniqueID) && status !== OfflineFormStatus.SUBMITTED,
    );
  }

  /** Writes what the servers say into the given records and the phone's store. */
  async refresh(forms: readonly UploadedForm[]): Promise<void> {
    const reply = await firstValueFrom(
      this.http.doGet<DraftStatusReply>({
        endpoint: ApiEndpoints.getOfflineDraftStatus,
        extraParams: { draftIds: forms.map((form) => form.draftuniqueID).join(',') },
      }),
    );
    for (const form of forms) {
      const status = reply.data?.find(({ draftId }) =>
        isSameId(draftId, form.draftuniqueID),
      )?.status;
      if (isBlank(status)) continue;
      form.status = status;
      if (form.offlineFormId !== undefined) this.keep(form.offlineFormId, status);
    }
  }

  /** The next start asks again, so a store that fails now loses nothing. */
  private keep(formId: number, status: string): void {
    this.store.updateOfflineFormStatus(formId, status).catch((error) => console.error(error));
  }
}
