/*
 * Drives the merged reload signal by hand through stubs of the socket, the shared service and the
 * session timeout, and counts how often a subscriber would load.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { injectNewsOf } from './news-of';
import { SessionTimeout } from './session-timeout';

it('a list loads again for news of its area, and after a gap in the connection', () => {
  const socket = { status: false, socketStatusUpdated: new Subject<void>() };
  const notifiedOf = new Subject<string>();
  const outdated = new Subject<void>();
  const resumed = new Subject<void>();
  TestBed.configureTestingModule({
    providers: [
      { provide: SocketService, useValue: socket },
      { provide: SharedService, useValue: { notifiedOf, outdated } },
      { provide: SessionTimeout, useValue: { resumed } },
    ],
  });
  const load = vi.fn();
  TestBed.runInInjectionContext(() => injectNewsOf('visits')).subscribe(load);
  const connect = (status: boolean) => {
    // The status changes before the event, because it is read only when the event arrives.
    socket.status = status;
    socket.socketStatusUpdated.next();
  };
  // This first status has no earlier one to be paired with, so it causes no load.
  connect(true);
  notifiedOf.next('forms');
  expect(load).not.toHaveBeenCalled();
  connect(false);
  expect(load).not.toHaveBeenCalled();
  connect(true);
  expect(load).toHaveBeenCalledTimes(1);
  notifiedOf.next('visits');
  outdated.next();
  resumed.next();
  // One load came from the reconnection and one each from the three events above: 1 + 3 = 4.
  expect(load).toHaveBeenCalledTimes(4);
});
