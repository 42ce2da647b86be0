import { TestBed } from '@angular/core/testing';
import { storageKeys } from '../constants/storage-keys';
import { setStorageItem } from '../storage/web-storage';
import { FakeSocket } from '../../../testing/fake-socket';
import { SOCKET_CLIENT } from './socket-client';
import { SocketService } from './socket-service';

describe('SocketService', () => {
  let service: SocketService;
  let sockets: FakeSocket[];
  let loadClient: ReturnType<typeof vi.fn>;
  let changes: boolean[];

  const signIn = (token: string) => setStorageItem({ key: storageKeys.authToken, value: token });
  // Moves the clock by nothing but lets pending promises settle. The socket only exists after
  // that, as the service awaits the loading of the client.
  const arrive = () => vi.advanceTimersByTimeAsync(0);
  const connect = async () => {
    service.connectSocket();
    await arrive();
    return sockets.at(-1)!;
  };

  beforeEach(() => {
    vi.useFakeTimers();
    sockets = [];
    loadClient = vi.fn(async () => (_url: string, { auth }: { auth: unknown }) => {
      const socket = new FakeSocket();
      socket.auth = auth;
      sockets.push(socket);
      return socket.client;
    });
    TestBed.configureTestingModule({
      providers: [{ provide: SOCKET_CLIENT, useValue: loadClient }],
    });
    service = TestBed.inject(SocketService);
    changes = [];
    service.socketStatusUpdated.subscribe(() => changes.push(service.status));
    // Has to precede any `connectSocket`, which reads the token from storage and opens nothing
    // without one.
    signIn('T1');
  });

  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
    sessionStorage.clear();
  });

  it('stays without a connection, and without its code, while nobody is signed in', async () => {
    localStorage.clear();
    sessionStorage.clear();
    service.connectSocket();
    service.isConnected();
    // With neither a socket nor a connection under way, this is dropped instead of queued.
    service.emitEvent('forseDisconnect', {});
    // Far beyond the longest delay of 5 seconds, so a scheduled retry would have shown itself.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(loadClient).not.toHaveBeenCalled();
  });

  it('is up once the server has confirmed, and greets it', async () => {
    const socket = await connect();
    expect(socket.auth).toEqual({ token: 'T1' });
    expect(service.status).toBe(false);
    socket.answer('isConnected');
    expect(service.status).toBe(true);
    // The fake clock stands still between the confirmation and this line, so the times match to
    // the millisecond.
    expect(Date.parse(service.timeStamp)).toBe(Date.now());
    expect(socket.names).toEqual(['isConnected', 'hellow']);
    expect(changes).toEqual([true]);
  });

  it('keeps what is emitted and subscribed while the code of the client loads', async () => {
    const received: unknown[][] = [];
    service.connectSocket();
    service.emitEvent('forseDisconnect', { tenantId: 7 });
    service.subscribeEvent('formPolling').subscribe((args) => received.push(args));
    await arrive();
    // The event waited in the outbox, while the subscription was relayed to the socket once it
    // existed.
    expect(sockets[0].emitted).toContainEqual({ name: 'forseDisconnect', args: [{ tenantId: 7 }] });
    sockets[0].receive('formPolling', 'a', 'b');
    expect(received).toEqual([['a', 'b']]);
  });

  it('gives an event to the last subscriber only, and to none of an earlier connection', async () => {
    const heard: string[] = [];
    const first = await connect();
    const early = service.subscribeEvent('formPolling').subscribe(() => heard.push('early'));
    service.subscribeEvent('formPolling').subscribe(() => heard.push('late'));
    // Removes only its own entry, so the newer listener keeps the event.
    early.unsubscribe();
    first.receive('formPolling');
    expect(heard).toEqual(['late']);

    const second = await connect();
    second.receive('formPolling');
    // Still one entry: connecting anew emptied the listeners, and nobody has subscribed since.
    expect(heard).toEqual(['late']);
    expect(first.closed).toBe(true);
  });

  it('hands an event back when its newest listener leaves, but not to a replaced one', async () => {
    const heard: string[] = [];
    const socket = await connect();
    const listen = (name: string, owner?: object) =>
      service.subscribeEvent('formPolling', owner).subscribe(() => heard.push(name));
    const counter = {};
    listen('page');
    listen('first join', counter);
    // The second join takes the place of the first, which has the same owner. That leaves page,
    // second join, modal.
    const listeners = [listen('second join', counter), listen('modal')];
    socket.receive('formPolling');
    // Newest first: the modal's exit gives the event to the second join, whose exit gives it to
    // the page.
    for (const listener of listeners.reverse()) {
      listener.unsubscribe();
      socket.receive('formPolling');
    }
    expect(heard).toEqual(['modal', 'second join', 'page']);
  });

  it('reports one loss and one return when the network breaks, and lets the client reconnect', async () => {
    const socket = await connect();
    socket.answer('isConnected');
    socket.receive('disconnect', 'transport close');
    // The loss itself makes the service ask for a new confirmation.
    expect(socket.names.at(-1)).toBe('isConnected');
    await vi.advanceTimersByTimeAsync(60_000);
    expect(socket.connects).toBe(0);
    socket.answer('isConnected');
    // A second answer finds the status already true and is ignored, hence a single return in
    // `changes`.
    socket.answer('isConnected');
    expect(changes).toEqual([true, false, true]);
  });

  it.each(['connect_error', 'disconnect'])(
    'connects again by itself after a final %s, with the token of that moment',
    async (event) => {
      const socket = await connect();
      // Tells the service that the client has given up, so it must connect by its own timer.
      socket.active = false;
      socket.receive(event);
      signIn('T2');
      await vi.advanceTimersByTimeAsync(999);
      expect(socket.connects).toBe(0);
      await vi.advanceTimersByTimeAsync(1);
      expect(socket.connects).toBe(1);
      expect(socket.auth).toEqual({ token: 'T2' });

      // The delay doubles from 1 second up to its cap: these refusals wait 2, 4, 5, 5 and 5
      // seconds. Each step of 5 seconds therefore brings exactly one attempt, six with the first.
      for (let refusals = 0; refusals < 5; refusals++) {
        socket.receive('connect_error');
        await vi.advanceTimersByTimeAsync(5000);
      }
      expect(socket.connects).toBe(6);
    },
  );

  it('gives up a refused connection at sign-out', async () => {
    const socket = await connect();
    socket.answer('isConnected');
    socket.active = false;
    socket.receive('disconnect');
    localStorage.clear();
    sessionStorage.clear();
    // Closing cancels the pending retry, and with the token gone no new connection follows.
    service.connectSocket();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(socket.connects).toBe(0);
    expect(sockets).toHaveLength(1);
    expect(service.socket).toBeUndefined();
  });

  it('closes a connection without taking that for a loss', async () => {
    const old = await connect();
    old.answer('isConnected');
    await connect();
    // The single false comes from the closing itself; the new connection is not confirmed yet.
    expect(changes).toEqual([true, false]);
    // The handlers were taken off before the disconnect, or the old socket would have been asked a
    // second time.
    expect(old.names.filter((name) => name === 'isConnected')).toHaveLength(1);
  });

  it('tries again when the code of the client could not load', async () => {
    loadClient.mockRejectedValueOnce(new Error('offline'));
    service.connectSocket();
    // A failed load still counts as connecting, so this is queued until the retry after 1 second
    // succeeds.
    service.emitEvent('forseDisconnect', {});
    await vi.advanceTimersByTimeAsync(1000);
    expect(sockets[0].names).toEqual(['isConnected', 'forseDisconnect']);
  });
});
