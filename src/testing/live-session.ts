/*
 * Sets up TestBed with a fake socket and test HTTP backend, seeds a token and user, then starts
 * the connection. The fake is returned once `isConnected` is among its names, still unanswered by
 * this helper.
 */
import { provideHttpClient } from '@angular/common/http';
import { provideHttpClientTesting } from '@angular/common/http/testing';
import { EnvironmentProviders, Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivityService } from '../app/core/activity/activity-service';
import { SOCKET_CLIENT } from '../app/core/socket/socket-client';
import { SocketService } from '../app/core/socket/socket-service';
import { SharedService } from '../app/core/state/shared-service';
import { UserData } from '../app/core/state/user-data';
import { FakeSocket } from './fake-socket';

/** Signs a nurse in and opens her socket. The test confirms it: `socket.answer('isConnected')`. */
export async function openLiveSession(
  providers: (Provider | EnvironmentProviders)[] = [],
): Promise<FakeSocket> {
  const socket = new FakeSocket();
  // Must run before the test injects anything, as TestBed rejects configuration after that. The
  // caller's `providers` come last, so they win over these defaults.
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: SOCKET_CLIENT, useValue: async () => () => socket.client },
      { provide: ActivityService, useValue: { trackActivity: vi.fn() } },
      providers,
    ],
  });
  // Registered before storage is written, so cleanup runs even if the wait below fails.
  onTestFinished(() => {
    localStorage.clear();
    sessionStorage.clear();
  });
  sessionStorage.setItem('authToken', 'T1');
  const user = { userId: 34, displayName: 'Ann Lee', group: '2', tenantId: 5, config: {} };
  TestBed.inject(SharedService).userData.set(user as UserData);
  TestBed.inject(SocketService).connectSocket();
  // The client factory is async, so the name may not be there yet; `waitFor` retries and rejects
  // on timeout.
  await vi.waitFor(() => expect(socket.names).toContain('isConnected'));
  return socket;
}
