/*
 * Fetches the forms to start from one of two endpoints and brings both answers into one shape. A
 * given patient decides for the endpoint of that patient's forms, whose rows sit inside an object;
 * otherwise the user's role decides, and the rows come bare. Either answer then runs through the
 * same reading of rows and names.
 */
import { Service, inject } from '@angular/core';
import { Observable, map, tap } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { readRows, withTexts } from '../../core/http/read-rows';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { FormRecipient, SendableForm } from './form-view-data';

/** The forms that the user can start. */
@Service()
export class SendableForms {
  private readonly http = inject(HttpService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /** Those for the patient, or without one all of the user's role. */
  list(patient?: FormRecipient): Observable<SendableForm[]> {
    // The tap only logs: the error still reaches the subscriber, who has to handle it.
    return (patient ? this.getPatientAssocForms(patient) : this.getForms()).pipe(
      map((forms) => readRows(forms, (form) => withTexts(form, 'name'))),
      tap({ error: logError }),
    );
  }

  /**
   * The user is read when the list is asked for, not when it is subscribed to. With the agencies
   * setting off, the spread adds no nursingAgencies key at all.
   */
  private getForms(): Observable<SendableForm[] | undefined> {
    const user = this.shared.userData();
    return this.http.doPost({
      endpoint: ApiEndpoints.getForms,
      loader: false,
      payload: {
        roleId: user?.roleId,
        enable_practitioner_flow: true,
        ...(this.settings.isEnableConfig(ConfigKeys.enableNursingAgencies) && {
          nursingAgencies: user?.nursing_agencies,
        }),
      },
    });
  }

  /**
   * The id can come under either spelling; the second counts only when the first is null or
   * undefined. A null answer becomes undefined instead of throwing.
   */
  private getPatientAssocForms(patient: FormRecipient): Observable<SendableForm[] | undefined> {
    return this.http
      .doPost<{ patientForms?: SendableForm[] } | null>({
        endpoint: ApiEndpoints.getPatientAssocForms,
        contentType: 'form',
        payload: {
          patientId: patient.userId ?? patient.userid,
          type: AppConstants.get,
          dataType: AppConstants.patientForms,
        },
      })
      .pipe(map((answer) => answer?.patientForms));
  }
}
