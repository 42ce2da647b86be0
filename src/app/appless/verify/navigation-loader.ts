import { Injector, inject } from '@angular/core';
import type { ApplessNavigationService } from '../appless-navigation-service';
import { failureText } from '../link/link-client';

/**
 * The service brings the clients of forms and documents, which most links can do without. Those
 * that need it load it beside their first request, so that a lost download wastes no code. A text
 * stands for that loss.
 */
export function injectNavigationLoader(): () => Promise<ApplessNavigationService | string> {
  const injector = inject(Injector);
  return () =>
    import('../appless-navigation-service').then(
      (file) => injector.get(file.ApplessNavigationService),
      failureText,
    );
}
