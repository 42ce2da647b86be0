/*
 * Fetches the delivery records of one message and reshapes them into two lists, the second being
 * those of the first who have a read time. Both hold the same user objects, so a change to one
 * shows in the other.
 */
import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { DeliveryStatus } from '../../core/constants/chat-enumerations';
import { isPresent } from '../../core/helpers/blank';
import { HttpService } from '../../core/http/http-service';
import type { MessageDeliveryRecord } from '../chat-records';

export interface MessageDeliveryUser {
  userid: number | string;
  displayName: string;
  avatar?: string;
  userType?: number | string;
  /** Seconds since 1970, as are the next two. */
  deliveryTime?: number | string | null;
  /** Empty while the member has not read the message. */
  readTime?: number | string | null;
  /**
   * The read time as a number of seconds. It is of use only for somebody who has read the message:
   * a null read time becomes 0 and a missing one NaN.
   */
  lastactivity: number;
}

export interface DeliveryList {
  /**
   * Whoever the server returned for the requested status, readers included.
   */
  deliveredUsers: MessageDeliveryUser[];
  readUsers: MessageDeliveryUser[];
}

/** Who has got a message, and who has read it. */
@Service()
export class DeliveryLists {
  private readonly http = inject(HttpService);

  getMessageDeliveredUsers(request: {
    messageId: number | string;
    deliveryStatus: DeliveryStatus;
    showLoader?: boolean;
  }): Observable<DeliveryList> {
    // Encoded because a character such as a slash in the id would otherwise change the path.
    const endpoint = ApiEndpoints.deliveryStatusFetch
      .replace('{messageId}', encodeURIComponent(request.messageId))
      .replace('{deliveryStatus}', String(request.deliveryStatus));
    // The loader shows unless the caller passes false. A null answer gives two empty lists.
    return this.http
      .doGet<MessageDeliveryRecord[] | null>({ endpoint, loader: request.showLoader ?? true })
      .pipe(
        map((records) => {
          const deliveredUsers = (records ?? []).map(toDeliveryUser);
          return {
            deliveredUsers,
            readUsers: deliveredUsers.filter((user) => isPresent(user.readTime)),
          };
        }),
      );
  }
}

function toDeliveryUser(record: MessageDeliveryRecord): MessageDeliveryUser {
  const { userid, displayName, avatar, userType, deliverytime, read_time } = record;
  return {
    userid,
    displayName,
    avatar,
    userType,
    deliveryTime: deliverytime,
    readTime: read_time,
    lastactivity: Number(read_time),
  };
}
