/*
 * Checks how the configuration service layers its sources: a copy kept in localStorage serves
 * first and a server answer replaces it, while the device's own settings lie over the build's.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { HttpService } from '../http/http-service';
import { ServerConfigService } from './server-config-service';

it('serves the stored configuration at once and replaces it by the fresh one', () => {
  // A Subject lets each answer arrive when the test says, which leaves a moment to look at the
  // stored copy alone.
  const answer = new Subject<unknown>();
  const http = { doGet: () => answer };
  TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: http }] });
  localStorage.setItem('appConfig', '{"feedbackSubmittedSuccess":"old"}');

  const service = TestBed.inject(ServerConfigService);
  service.getConfiguration();
  expect(service.appConfig()?.feedbackSubmittedSuccess).toBe('old');

  answer.next(null); // An empty answer takes nothing away.
  expect(service.appConfig()?.feedbackSubmittedSuccess).toBe('old');

  answer.next({ feedbackSubmittedSuccess: 'new' });
  expect(service.appConfig()?.feedbackSubmittedSuccess).toBe('new');
  expect(localStorage.getItem('appConfig')).toContain('new');
});

it('lets the device say only what differs from the build', () => {
  localStorage.setItem('localConfig', '{"developerMode":{"isEnabled":true,"testCase":"T1"}}');
  const service = TestBed.inject(ServerConfigService);
  service.getConfigurationLocal();
  // Only `developerMode` is stored, so the timeout has to come through from the build's defaults.
  expect(service.localConfig()).toMatchObject({
    developerMode: { testCase: 'T1' },
    sessionTimeoutMinutes: 10,
  });
});
