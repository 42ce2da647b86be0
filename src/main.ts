import { bootstrapApplication } from '@angular/platform-browser';
import { storageKeys } from './app/core/constants/storage-keys';
import { AppComponent } from './app/shell/app-component';
import { appConfig } from './app/shell/app-config';

// In a task of its own: a browser that notes where requests come from, as for its developer tools,
// would otherwise parse this whole file once more at the first one.
queueMicrotask(() => {
  // Who has to sign in first needs this page. It downloads while the app starts, not after it.
  if (!localStorage.getItem(storageKeys.authToken)) {
    import('./app/auth/login/login-page-module').catch(() => undefined);
  }
  bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
});
