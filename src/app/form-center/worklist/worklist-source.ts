/*
 * Loads one page of a server-kept worklist and turns the answer into rows ready to show. The
 * signed-in user and two permission checks are bundled once, then used both to build the request
 * and to decide each row's swipe buttons, so the two cannot disagree about the viewer.
 */
import { Service, inject } from '@angular/core';
import { Observable, map, tap } from 'rxjs';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { PageRequest } from '../../shared-ui/paged-list/paged-list';
import { FormService } from './form-service';
import type { FormWorklistAnswer, FormWorklistItem } from './form-worklist-item';
import { showFormSwipeButton } from './swipe-buttons';
import { type WorklistFilter, worklistRequest } from './worklist-query';
import type { WorklistTab } from './worklist-tabs';

/** The rows of the worklists that the server keeps. */
@Service()
export class WorklistSource {
  private readonly formService = inject(FormService);
  private readonly http = inject(HttpService);
  private readonly permissions = inject(PermissionService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  getForms(
    tab: WorklistTab,
    { query, offset, limit, context }: PageRequest<WorklistFilter>,
  ): Observable<FormWorklistItem[]> {
    const user = this.shared.userData();
    // This throws at the call itself, before there is an observable, so an error handler on the
    // stream does not see it.
    if (!user) throw new Error('Nobody is signed in.');
    const asker = {
      user,
      // Arrow functions keep the services bound when the rules call these checks on their own.
      isEnableConfig: (key: string) => this.settings.isEnableConfig(key),
      userHasPermission: (name: string) => this.permissions.userHasPermission(name),
    };
    // Logging the error does not swallow it: `tap` lets it pass on to the subscriber.
    return this.http
      .doGet<FormWorklistAnswer>({
        ...worklistRequest(asker, query, offset, limit),
        loader: false,
        context,
      })
      .pipe(
        map((answer) =>
          this.formService
            .generalizeResponse(answer, tab.formType, tab.formStatus)
            .map((row) => ({ ...row, swipeButtons: showFormSwipeButton(row, tab.buttons, asker) })),
        ),
        tap({ error: logError }),
      );
  }
}
