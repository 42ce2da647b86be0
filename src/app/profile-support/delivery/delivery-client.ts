/*
 * Asks the server for deliveries: a page of a list, or the events of one ticket. Both requests
 * share the same sort order, and both pass on the caller's HTTP context, by which a request can be
 * made in the background. List replies are reshaped for the paged list, while details go out as
 * they came, `null` included.
 */
import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { Page, PageRequest } from '../../shared-ui/paged-list/paged-list';
import type { DeliveryReply, DeliveryTicket } from './delivery.records';

/**
 * The details page takes the first row for the present state of a delivery, so it depends on this
 * order.
 */
const newestFirst = {
  orderData: AppConstants.courierDateTime,
  orderby: AppConstants.sortOrderDesc,
  inApp: 0,
};

@Service()
export class DeliveryClient {
  private readonly http = inject(HttpService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  getDelivery(
    viewStatus: string,
    { query: searchText, offset, limit, context }: PageRequest<string>,
  ): Observable<Page<DeliveryTicket>> {
    // Read at each call, so a page fetched after a change of user carries the new ids.
    const user = this.shared.userData();
    const isPatient = this.settings.loggedUserIsPatient();
    const extraParams = {
      offset,
      limit,
      userId: user?.userId,
      tenantId: user?.tenantId,
      searchText,
      ...newestFirst,
      userType: isPatient ? AppConstants.patientValue : AppConstants.staffValue,
      viewStatus,
    };
    const endpoint = ApiEndpoints.getDeliveryListing;
    // A missing count stays `undefined`, as `Number(null)` would turn it into 0 and claim an empty
    // list. A missing reply gives no rows rather than an error.
    return this.http
      .doGet<DeliveryReply | null>({ endpoint, extraParams, loader: false, context })
      .pipe(
        map((reply) => ({
          rows: reply?.deliveryData ?? [],
          total: isPresent(reply?.totalCount) ? Number(reply.totalCount) : undefined,
        })),
      );
  }

  getDeliveryDetails(
    ticketNumber: string,
    id: string,
    context?: HttpContext,
  ): Observable<DeliveryReply | null> {
    // Asks for one page of events from the default offset on; there is no way to ask for later
    // ones.
    return this.http.doGet({
      context,
      endpoint: ApiEndpoints.getDeliveryDetails,
      extraParams: {
        offset: AppConstants.defaultOffset,
        selectedDeliveryId: id,
        selectedDeliveryTicket: ticketNumber,
        limit: AppConstants.defaultLimit,
        ...newestFirst,
      },
    });
  }
}
