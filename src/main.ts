import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app/shell/app-component';
import { appConfig } from './app/shell/app-config';

// In a task of its own: a browser that notes where requests come from, as for its developer tools,
// would otherwise parse this whole file once more at the first one.
queueMicrotask(() => {
  bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
});
