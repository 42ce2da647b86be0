/*
 * Follows one flag through a series of lost and answered requests: a lost change sets it, and the
 * next answer clears it and announces once that pages are outdated.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../state/shared-service';
import { lostAnswerInterceptor } from './lost-answer-interceptor';

it('has pages load anew after a lost answer, once the servers answer again', () => {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([lostAnswerInterceptor])),
      provideHttpClientTesting(),
    ],
  });
  const [http, server] = [TestBed.inject(HttpClient), TestBed.inject(HttpTestingController)];
  const outdated = vi.fn();
  TestBed.inject(SharedService).outdated.subscribe(outdated);
  const lose = (method: string) => {
    http.request(method, '/form').subscribe({ error: () => undefined });
    // An error event without a status stands for a cut line.
    server.expectOne('/form').error(new ProgressEvent('error'));
  };
  const answer = () => {
    http.get('/list').subscribe();
    server.expectOne('/list').flush([]);
  };
  // A lost read changes nothing on the server, so the answer after it triggers no reload.
  lose('GET');
  answer();
  expect(outdated).not.toHaveBeenCalled();
  lose('PUT');
  lose('GET');
  expect(outdated).not.toHaveBeenCalled();
  // The first answer finds the flag set by the PUT, which the lost GET did not clear. The second
  // finds it cleared and stays quiet.
  answer();
  answer();
  expect(outdated).toHaveBeenCalledTimes(1);
});
