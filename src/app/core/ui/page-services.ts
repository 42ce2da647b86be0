import { EnvironmentInjector, createEnvironmentInjector } from '@angular/core';
import { Page } from '../helpers/pages';
import { CommonService } from './common-service';
import { ConcurrentChanges } from './concurrent-changes';
import { Failures } from './failures';
import { Modals } from './modals';
import { NavController } from './nav-controller';
import { Questions } from './questions';

/**
 * Gives a page, its parts and its own services a set of these that knows the page. Once that has been
 * left, an answer that comes leads nowhere, asks nothing and closes nothing, and what has failed is
 * told with the page's name.
 */
export function createPageInjector(page: Page, parent: EnvironmentInjector): EnvironmentInjector {
  const ofPage = [CommonService, ConcurrentChanges, Failures, Modals, NavController, Questions];
  return createEnvironmentInjector([{ provide: Page, useValue: page }, ...ofPage], parent);
}
