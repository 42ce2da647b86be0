/*
 * Turns the steps of starting a chat into HTTP requests and passes the replies on as they come.
 * Nothing is judged here: a refusal in the body reaches the caller as an ordinary value, so each
 * caller has to look at `success` itself. The two paged lists send their query as a JSON text in
 * the `payload` parameter, whereas creating and joining a room post a JSON body.
 */
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ChatWithType } from '../../core/constants/chat-enumerations';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { usersPerPage } from '../../core/people/user-row';
import {
  CreateChatRoomPayload,
  GroupTopicQuery,
  GroupTopicsReply,
  MessageGroupsReply,
  RoomReply,
  StartNewChatAnswer,
} from './new-chat.records';

/**
 * Shared by the two paged lists only; the other requests go out without these settings.
 */
const listOptions = { version: AppConstants.apiVersions.apiV5, loader: false };

/** The requests on the way to a new chat. */
@Service()
export class NewChatClient {
  private readonly http = inject(HttpService);

  startNewChat(associatedPatient?: Id, admissionId?: Id): Observable<StartNewChatAnswer | null> {
    return this.http.doGet({
      endpoint: ApiEndpoints.startNewChat,
      extraParams: { associatedPatient, admissionId },
    });
  }

  /** Pages count from 1. */
  getMessageGroups(
    page: number,
    search: string,
    siteIds?: readonly number[],
  ): Observable<MessageGroupsReply> {
    // An empty search adds no `filter` key at all, because spreading an empty string adds nothing.
    // Page 2 without a search sends just `{ pagination: { page: 2, limit } }`.
    const data = {
      pagination: { page, limit: usersPerPage },
      ...(search && { filter: { search } }),
    };
    // `JSON.stringify` leaves out undefined values, so without sites the payload has no `siteIds`
    // key.
    return this.http.doGet({
      ...listOptions,
      endpoint: ApiEndpoints.getMessageGroups,
      extraParams: { payload: JSON.stringify({ data, siteIds }) },
    });
  }

  getGroupTopics(query: GroupTopicQuery): Observable<GroupTopicsReply> {
    // Paging and search travel twice, inside the payload and as parameters of their own. Both are
    // read from the one query, which keeps them equal.
    const { pagination, filter } = query.data;
    return this.http.doGet({
      ...listOptions,
      endpoint: ApiEndpoints.getMessagGroupTopics,
      extraParams: {
        payload: JSON.stringify(query),
        ...pagination,
        searchText: filter.search ?? '',
      },
    });
  }

  createChatRoom(payload: CreateChatRoomPayload): Observable<RoomReply | null> {
    return this.http.doPost({
      endpoint: ApiEndpoints.createChatRoom,
      payload,
      contentType: 'json',
    });
  }

  addUserToMessageGroup(roomId: number, type: ChatWithType): Observable<RoomReply | null> {
    return this.http.doPost({
      endpoint: ApiEndpoints.addUserToMessageGroup,
      payload: { roomId, type },
      contentType: 'json',
    });
  }
}
