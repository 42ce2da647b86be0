import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { HttpService } from '../../core/http/http-service';
import type { UserTag } from '../hand-over/patient-context';

export interface UserTagRow {
  id: string;
  tag_name: string;
}

/** The clinic's tags for people. Those for messages are others. */
@Service()
export class UserTagsClient {
  private readonly http = inject(HttpService);

  getUserTags(searchText: string, userGroup: number | string): Observable<UserTagRow[]> {
    return this.http.doGet({
      endpoint: ApiEndpoints.getUserTags,
      extraParams: { searchText, userGroup },
    });
  }
}

/** The tags that a record's `userTags` names, in its order. Unknown ids are left out. */
export function pickUserTags(userTags: string, rows: readonly UserTagRow[]): UserTag[] {
  return userTags.split(',').flatMap((id) => {
    const row = rows.find((one) => String(one.id) === id.trim());
    return row ? [{ tagName: row.tag_name, tagId: Number(row.id) }] : [];
  });
}
