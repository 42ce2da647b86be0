/*
 * Reads a patient's addresses with a search and changes them through one shared endpoint. The
 * signed-in user's data is read anew for each search and update, so a change of tenant or token
 * takes effect with the next call. Failures are not caught here but reach the subscriber.
 */
import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { pick } from '../../core/helpers/pick';
import { HttpService } from '../../core/http/http-service';
import { awaited } from '../../core/http/awaited';
import { SharedService } from '../../core/state/shared-service';
import { AddressEdit, PatientAddressRecord } from './address-rules';

export interface AddressSearchParams {
  patientId: number | string;
  /** Empty for the addresses of all admissions. */
  admissionId: string;
  searchText: string;
}

/**
 * Handed on as it came: the caller has to judge the status, which may be a number or a text.
 */
export interface AddressChangeReply {
  status?: number | string;
  statusMessage?: string;
}

/** Addresses are read over GraphQL and changed over the main API. */
@Service()
export class AddressClient {
  private readonly graphql = inject(PeopleGraphqlService);
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  /** The ten newest. */
  search(params: AddressSearchParams, context = awaited): Observable<PatientAddressRecord[]> {
    const user = this.shared.userData();
    // The conversions follow the spread, so a patientId of '61' is sent as 61.
    const request = {
      ...params,
      patientId: Number(params.patientId),
      tenantId: Number(user?.tenantId),
      sessionId: user?.authenticationToken ?? '',
      startRow: 0,
      endRow: 10,
    };
    // A reply without patientExternalAddress, or without data in it, gives an empty list.
    return this.graphql
      .addressSearch<PatientAddressRecord>(request, context)
      .pipe(map(({ data }) => data.getSessionTenant.patientExternalAddress?.data ?? []));
  }

  update(
    address: PatientAddressRecord,
    edit: AddressEdit,
    patientId: number | string,
  ): Observable<AddressChangeReply> {
    // The id and type come from the stored record, the category and the address lines from the
    // edit, so an edit can't alter the type.
    return this.change({
      id: address.id,
      category: edit.category,
      type: address.type ?? '',
      ...pick(edit, 'line1', 'line2', 'city', 'state', 'country', 'district', 'zipCode'),
      userId: patientId,
      tenantId: this.shared.userData()?.tenantId,
      action: 'update',
    });
  }

  remove({ id }: PatientAddressRecord): Observable<AddressChangeReply> {
    return this.change({ id, action: 'delete' });
  }

  /**
   * Update and delete share this endpoint; the action in the payload tells them apart.
   */
  private change(payload: object): Observable<AddressChangeReply> {
    return this.http.doPost({ endpoint: ApiEndpoints.deleteUpdatePatientAddress, payload });
  }
}
