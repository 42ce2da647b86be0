/*
 * Asks the server for the people around one patient and hands them on as one flat list. `fetch`
 * builds the query from the given patient, the current user data and the tenant's settings, and
 * `copyContactsOf` then merges the three parts of the answer. Nothing is kept between calls.
 */
import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import {
  type CopyContact,
  type CopyContactsAnswer,
  type CopyPatient,
  copyContactsOf,
} from './picker-records';

/** A patient with those who act for them now. */
@Service()
export class PatientsPeople {
  private readonly http = inject(HttpService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /**
   * The `||` fallbacks pass over 0 and empty text as well as absent ids: `userid` 0 with `userId`
   * 52 asks for 52.
   */
  fetch({ tenantId, userid, userId }: CopyPatient, admissionId?: Id): Observable<CopyContact[]> {
    const user = this.shared.userData();
    return this.http
      .doGet<CopyContactsAnswer>({
        endpoint: ApiEndpoints.getAlternateContactsCaregiverForPatient,
        extraParams: {
          tenantId: tenantId || user?.tenantId,
          patientId: userid || userId || (user?.['patientId'] as string | undefined),
          isActive: 1,
          chatRoomInvite: true,
          completedFormsRecipients: true,
          includeAllContacts: true,
          ...(this.settings.isMultiAdmissionsEnabled && { admissionId }),
        },
      })
      .pipe(map(copyContactsOf));
  }
}
