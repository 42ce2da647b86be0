import { Service, inject } from '@angular/core';
import { ActivatedRouteSnapshot, ResolveEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';

/**
 * Keeps the history of pages that activity reports and the next start read. Pages for people
 * without an account stay out of it: a start would take them for the inside of a session.
 */
@Service()
export class VisitedPages {
  private readonly activity = inject(ActivityService);
  private readonly router = inject(Router);

  follow(): void {
    this.activity.setRouteHistory();
    // Before the page exists, because its header already reports where the user is.
    this.router.events.pipe(filter((event) => event instanceof ResolveEnd)).subscribe((event) => {
      const page = innermost(event.state.root);
      if (!page.pathFromRoot.some((route) => route.data['needsNoAccount'])) {
        this.activity.saveRouteData({ data: page.data, url: event.urlAfterRedirects });
      }
    });
  }
}

export function innermost(route: ActivatedRouteSnapshot): ActivatedRouteSnapshot {
  return route.firstChild ? innermost(route.firstChild) : route;
}
