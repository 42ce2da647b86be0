/*
 * Lists the top-level routes, nearly all of which fetch their code when they are first needed. The
 * router takes the first entry that matches, so the redirect for the bare address comes first and
 * the catch-all last. Two helpers build the recurring kinds: centers that need a session and a
 * switched-on setting, and links that open without an account. Guards decide whether a route may
 * be entered, while the data entries are notes that do nothing until a guard or some other code
 * reads them.
 */
import { Routes } from '@angular/router';
import { LoginPageModule } from '../auth/login/login-page-module';
import type { ConfigKeys } from '../core/constants/config-keys';
import { StartConfigKeys } from '../core/constants/start-config-keys';
import { RoutePaths } from '../core/constants/route-paths';
import { configPermissionGuard } from '../core/permissions/config-permission-guard';
import { authGuard } from '../core/session/auth-guard';

/** Centers that an organisation may have switched off. */
const whileSwitchedOn = (only: ConfigKeys) => ({
  canActivate: [authGuard, configPermissionGuard],
  data: { permissions: { only, redirectTo: RoutePaths.accessDenied } },
});

/** One module serves every link that opens something without an account. */
const linkOpened = (path: string, applessFor: string) => ({
  path,
  data: { applessFor, needsNoAccount: true },
  // The routes built here differ only in path and applessFor, and they carry no guard. For
  // example, linkOpened('appLessMessage', 'message') yields the data { applessFor: 'message',
  // needsNoAccount: true }. The import names the same module each time, so its code is fetched
  // once for all of them.
  loadChildren: () => import('../appless/appless-page-module').then((m) => m.ApplessPageModule),
});

/**
 * The redirect needs pathMatch 'full': an empty path is a prefix of every URL, so without it the
 * entry would match them all.
 */
export const appRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'home' },
  {
    path: 'home',
    // Asked before the page is fetched: whoever has to sign in first should not wait for it.
    canMatch: [authGuard],
    // A start without a network ends here, and says so.
    data: { needsNoUser: true },
    // If canMatch answers with a plain false, the router does not stop but tries the later entries
    // and ends at the catch-all. A guard that wants to send the user elsewhere has to return a
    // redirect instead.
    loadChildren: () => import('./home/home-page-module').then((m) => m.HomePageModule),
  },
  {
    path: 'login',
    // First visits begin here. On its own the page would come in a dozen small files after the start.
    loadChildren: () => LoginPageModule,
  },
  {
    path: 'access-denied',
    // No guard stands here, so whoever is sent to this page can open it, with or without the right
    // to anything else.
    loadChildren: () =>
      import('./error-pages/access-denied-page-module').then((m) => m.AccessDeniedPageModule),
  },
  {
    path: 'forgot-password',
    // This route and the next have no guard, since someone who has forgotten their sign-in details
    // cannot have a session yet.
    loadChildren: () =>
      import('../auth/forgot-password/forgot-password-page-module').then(
        (m) => m.ForgotPasswordPageModule,
      ),
  },
  {
    path: 'forgot-username',
    loadChildren: () =>
      import('../auth/forgot-username/forgot-username-module').then((m) => m.ForgotUsernameModule),
  },
  {
    path: 'reset-password',
    data: { endsTemporaryPassword: true },
    canActivate: [authGuard],
    loadChildren: () =>
      import('../auth/reset-password/reset-password-page-module').then(
        (m) => m.ResetPasswordPageModule,
      ),
  },
  {
    path: 'form-center',
    ...whileSwitchedOn(StartConfigKeys.enableFormCenter),
    // The spread brings both canActivate and data. A data entry written after it in the same route
    // would replace the permissions, not add to them. authGuard is listed first, so when both
    // guards refuse, its answer is the one that counts.
    loadChildren: () => import('../form-center/form-center-module').then((m) => m.FormCenterModule),
  },
  {
    path: 'message-center',
    ...whileSwitchedOn(StartConfigKeys.enableMsgCenter),
    loadChildren: () =>
      import('../message-center/message-center-module').then((m) => m.MessageCenterModule),
  },
  {
    path: 'education-center',
    ...whileSwitchedOn(StartConfigKeys.enableEduCenter),
    loadChildren: () =>
      import('../profile-support/education/education-center-module').then(
        (m) => m.EducationCenterModule,
      ),
  },
  {
    path: 'document-center',
    ...whileSwitchedOn(StartConfigKeys.enableDocCenter),
    loadChildren: () =>
      import('../document-center/document-center-module').then((m) => m.DocumentCenterModule),
  },
  {
    path: 'schedule-center',
    ...whileSwitchedOn(StartConfigKeys.enableScheduleCenter),
    loadChildren: () =>
      import('../schedule-center/schedule-center-module').then((m) => m.ScheduleCenterModule),
  },
  {
    path: 'support',
    canActivate: [authGuard],
    loadChildren: () =>
      import('../profile-support/support/support-page-module').then((m) => m.SupportPageModule),
  },
  {
    path: 'user',
    canActivate: [authGuard],
    loadChildren: () => import('../user-enrolment/user-module').then((m) => m.UserModule),
  },
  {
    path: 'patient-activity',
    canActivate: [authGuard],
    data: { permissions: { userGroupRestricted: '3', redirectTo: RoutePaths.accessDenied } },
    loadChildren: () =>
      import('../patients/patient-activity-module').then((m) => m.PatientActivityModule),
  },
  {
    path: 'delivery-center',
    ...whileSwitchedOn(StartConfigKeys.enableDeliveryCenter),
    loadChildren: () =>
      import('../profile-support/delivery/delivery-center-module').then(
        (m) => m.DeliveryCenterModule,
      ),
  },
  {
    path: 'user-consent',
    title: 'TITLES.PATIENT_LINK_REQUEST',
    canActivate: [authGuard],
    // A single page without a module of its own, hence loadComponent. The title is a text key, not
    // finished words, and reaches the title strategy as it stands.
    loadComponent: () =>
      import('../appless/consent/user-consent-page').then((m) => m.UserConsentPage),
  },
  linkOpened('managedocument-appless-signview', 'document'),
  linkOpened('form-appless-signview', 'forms'),
  {
    path: 'unsubscribe',
    title: 'TITLES.UNSUBSCRIBE_TITLE',
    data: { needsNoAccount: true },
    loadComponent: () =>
      import('../appless/unsubscribe/unsubscribe-page').then((m) => m.UnsubscribePage),
  },
  {
    path: 'video-call',
    loadChildren: () =>
      import('../video-call/video-call-page-module').then((m) => m.VideoCallPageModule),
  },
  linkOpened('appLessMessage', 'message'),
  linkOpened('appless', 'home'),
  linkOpened('appLessPage', 'general'),
  linkOpened('appless-download', 'download'),
  linkOpened('appLessUserConsent', 'user-consent'),
  linkOpened('appless-visit-view', 'visit-view'),
  {
    path: 'download',
    canActivate: [authGuard],
    // Unlike appless-download, this path asks for a session. The two cannot be confused, because
    // the router compares whole path segments, just as appless does not catch appless-download.
    loadChildren: () =>
      import('../appless/download/download-page-module').then((m) => m.DownloadPageModule),
  },
  {
    path: 'videoAppless',
    data: { needsNoAccount: true },
    loadChildren: () =>
      import('../video-call/appless-video-page-module').then((m) => m.ApplessVideoPageModule),
  },
  {
    path: 'appointment-booking',
    data: { needsNoAccount: true },
    // This import yields a plain list of child routes where most others yield a module;
    // loadChildren takes either.
    loadChildren: () => import('../appointment-booking/booking-routes').then((m) => m.routes),
  },
  {
    path: '**',
    // Takes every URL that no entry above has matched. A route added below this one would never be
    // reached.
    loadChildren: () =>
      import('./error-pages/not-found-page-module').then((m) => m.NotFoundPageModule),
  },
];
