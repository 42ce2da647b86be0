/*
 * Fetches the history of one visit and opens it in a picker. `oneAtATime` wraps the whole run,
 * request and picker included.
 */
import { Service, inject } from '@angular/core';
import { ApiEndpoints } from '../../../core/constants/api-endpoints';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { Pages } from '../../../core/helpers/pages';
import { HttpService } from '../../../core/http/http-service';
import { Failures } from '../../../core/ui/failures';
import { Pickers } from '../../../schedule-center';
import { type HistoryEntry, ViewHistoryComponent } from './view-history-component';

@Service()
export class VisitHistory {
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly pages = inject(Pages);
  private readonly pickers = inject(Pickers);

  readonly getViewHistory = oneAtATime(async (visitKey: string) => {
    // Taken before the request, so that the check after it concerns the page the user asked from.
    const page = this.pages.current;
    const answer = await this.failures.answerOf(
      this.http.doGet<{ data?: HistoryEntry[] }>({
        endpoint: ApiEndpoints.getVisitTrackHistory,
        extraParams: { visitKey },
      }),
    );
    // Without an answer, or once the user has left that page, nothing opens.
    if (!answer || page.isLeft()) return;
    // An answer without `data` opens an empty list.
    const historyData = answer.data ?? [];
    await this.pickers.open(ViewHistoryComponent, { historyData }, 'TITLES.VISIT_SCHEDULE_HISTORY');
  });
}
