import { EnvironmentInjector, createEnvironmentInjector, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Attempts } from './attempts';
import { CommonService } from './common-service';
import { Failures } from './failures';
import type { Page, Pages } from './pages';
import { Questions } from './questions';

/**
 * What a page, its parts and its own services get in place of the app's services. It is the same,
 * until the page has been left: an answer that comes then leads nowhere, asks nothing and closes
 * nothing, and what has failed is told with the page's name.
 */
export function createPageInjector(
  page: Page,
  pages: Pages,
  parent: EnvironmentInjector,
): EnvironmentInjector {
  return createEnvironmentInjector(
    [
      Failures,
      { provide: NavController, useFactory: () => navigationOf(page, pages) },
      { provide: CommonService, useFactory: () => commonOf(page) },
      { provide: Questions, useFactory: () => questionsOf(page) },
    ],
    parent,
  );
}

function navigationOf(page: Page, pages: Pages): NavController {
  const navigation = inject(NavController, { skipSelf: true });
  const unlessLeft =
    <Given extends unknown[], Result>(go: (...given: Given) => Result, otherwise: Result) =>
    (...given: Given): Result => {
      if (page.isLeft()) return otherwise;
      pages.lead();
      return go.apply(navigation, given);
    };
  const stay = Promise.resolve(false);
  return instead(navigation, () => ({
    back: unlessLeft(navigation.back, undefined),
    pop: unlessLeft(navigation.pop, stay),
    navigateBack: unlessLeft(navigation.navigateBack, stay),
    navigateForward: unlessLeft(navigation.navigateForward, stay),
    navigateRoot: unlessLeft(navigation.navigateRoot, stay),
  }));
}

function commonOf(page: Page): CommonService {
  const common = inject(CommonService, { skipSelf: true });
  const attempts = inject(Attempts);
  const nothing = () => undefined;
  const showMessage: CommonService['showMessage'] = (text, options) =>
    common.showMessage(text, { attempt: { ...attempts.current(), page }, ...options });
  const late: Partial<CommonService> = {
    showMessage,
    showToast: ({ message = '', color }) => {
      if (color === 'warning') showMessage(message, { isFailure: true });
    },
    closeAllAlert: nothing,
    dismissModal: nothing,
    dismissPopover: nothing,
    redirectPage: nothing,
    redirectToPage: nothing,
  };
  const gone: Partial<CommonService> = {
    ...late,
    showWarningAlert: ({ message = '' }) => {
      showMessage(message, { isFailure: true });
      return Promise.resolve(true);
    },
  };
  return instead(common, () => (page.isGone() ? gone : page.isLeft() ? late : { showMessage }));
}

function questionsOf(page: Page): Questions {
  const questions = inject(Questions, { skipSelf: true });
  const ask = () => Promise.resolve(undefined as never);
  return instead(questions, () => (page.isGone() ? { ask } : {}));
}

/** The service with some of its methods replaced. Its state stays its own. */
function instead<T extends object>(service: T, methods: () => Partial<T>): T {
  return new Proxy(service, {
    get(_, name) {
      const value = (methods() as Record<PropertyKey, unknown>)[name] ?? Reflect.get(service, name);
      return typeof value === 'function' ? value.bind(service) : value;
    },
  });
}
