/*
 * Starts a fresh platform for each test and drives it from outside, through plain HTTP calls and
 * real socket clients, while the test changes sessions, faults and settings directly on the
 * platform object. Sockets opened through `connect` are collected, so that the teardown can
 * disconnect them before it closes the platform. The tests cover ended sessions, disturbed calls,
 * forbidden headers and socket events.
 */
import { request, type OutgoingHttpHeaders } from 'node:http';

import type { Socket } from 'socket.io-client';

import { ApiEndpoints } from '../src/app/core/constants/api-endpoints';
import { SocketEvents } from '../src/app/core/constants/socket-events';
import { changeSettings } from './areas/configuration';
import { ServerHosts, type ServerName } from './server/servers';
import { connectSocket } from './server/testing';
import { startPlatform, type RunningPlatform } from './start';

/** What the browser tests lean on: a platform that let faults pass would make them worthless. */
describe('the local platform', () => {
  let platform: RunningPlatform;
  const sockets: Socket[] = [];

  beforeEach(async () => {
    platform = await startPlatform();
  });

  afterEach(async () => {
    // `splice(0)` empties the shared list while handing out its sockets, so the next test starts
    // with none.
    sockets.splice(0).forEach((socket) => socket.disconnect());
    await platform.close();
  });

  interface Reply {
    status: number;
    body: string;
  }

  /** Node does not know the names below "localhost", so the name travels in the header alone. */
  function call(
    server: ServerName,
    path: string,
    headers: OutgoingHttpHeaders = {},
    method = 'GET',
  ): Promise<Reply> {
    return new Promise((resolve, reject) => {
      // All servers share one port, so this header is what tells them apart.
      const host = `${ServerHosts[server]}:${platform.port}`;
      const options = { port: platform.port, path, method, headers: { host, ...headers } };
      request(options, (response) => {
        let body = '';
        response.on('data', (chunk: Buffer) => (body += chunk.toString()));
        response.on('end', () => resolve({ status: response.statusCode ?? 0, body }));
      })
        .on('error', reject)
        .end();
    });
  }

  function connect(token: string): Socket {
    const socket = connectSocket(platform, token);
    sockets.push(socket);
    return socket;
  }

  // Listens from the moment it is called, not from the `await`: take the promise before the step
  // that sets off the event, or the event may be missed.
  const next = (socket: Socket, event: string) =>
    new Promise<unknown>((resolve) => socket.once(event, resolve));

  const counts = `/clinic/vorabel/v4/${ApiEndpoints.messageFormCount}?type=messages`;

  it('turns ended and unknown sessions away, each server in its own words', async () => {
    const { user, token } = platform.openSession('nurse');
    const asNurse = { 'authentication-token': token };
    expect((await call('api', counts, asNurse)).body).toContain('"messages"');

    platform.sessions.expire(user);
    for (const headers of [asNurse, {}]) {
      const { status, body } = await call('api', counts, headers);
      expect([status, JSON.parse(body)]).toMatchObject([200, { status: 401 }]);
    }
    const graphql = await call('middleware', '/graphql', { authorizationtoken: token }, 'POST');
    // An array in `toMatchObject` has to match in length too, so `[{}]` asks for exactly one
    // error, whatever it holds.
    expect([graphql.status, JSON.parse(graphql.body)]).toMatchObject([401, { errors: [{}] }]);
  });

  it('answers, delays and drops calls as a test wishes, and only as long', async () => {
    const { user, token } = platform.openSession('nurse');
    const headers = { 'authentication-token': token };

    const failure = platform.faults.fail(ApiEndpoints.messageFormCount, 503);
    const { status, body } = await call('api', counts, headers);
    expect([status, JSON.parse(body)]).toMatchObject([503, { data: { errors: [{}] } }]);
    failure.end();

    const hold = platform.faults.hold(ApiEndpoints.messageFormCount);
    const answer = call('api', counts, headers);
    // The failed call above was noted as well, so the held one is the second entry. Without this
    // wait the next line could run before the call has arrived.
    await vi.waitFor(() => expect(platform.requests).toHaveLength(2), { timeout: 10_000 });
    expect(platform.requests[1].status).toBeUndefined();
    hold.end();
    expect((await answer).status).toBe(200);

    platform.goDown();
    // Nobody answers while the platform is down: the connection is destroyed, so the promise
    // rejects instead of giving a status.
    await expect(call('api', counts, headers)).rejects.toThrow();
    platform.comeBack();
    expect((await call('api', counts, headers)).status).toBe(200);

    const holdToTheEnd = platform.faults.hold(ApiEndpoints.messageFormCount);
    const tooLate = call('api', counts, headers);
    // Four, not five: the call made while the platform was down was cut off before it was noted.
    // The failed one, the first held one, the one after the comeback and this one remain.
    await vi.waitFor(() => expect(platform.requests).toHaveLength(4), { timeout: 10_000 });
    // The session was looked up when the call arrived, but whether it has ended is checked only
    // after the hold, hence the 401.
    platform.sessions.expire(user);
    holdToTheEnd.end();
    expect(JSON.parse((await tooLate).body)).toMatchObject({ status: 401 });
  });

  it('notes whatever no client may send', async () => {
    const { token } = platform.openSession('nurse');
    // Each case has a server, the headers sent and a piece of the expected violation; null expects
    // none.
    const cases: [ServerName, OutgoingHttpHeaders, string | null][] = [
      ['api', { 'authentication-token': token }, null],
      ['api', { 'authentication-token': '' }, null],
      ['api', { authorization: token }, '"authorization"'],
      ['api', { 'authentication-token': 'null' }, '"authentication-token"'],
      ['api', { loader: '1' }, '"loader"'],
      ['core', { skipErrorHandling: '1' }, '"skiperrorhandling"'],
      ['core', { 'access-control-request-headers': 'token-type' }, '"token-type"'],
      ['visits', { authorization: token }, null],
      ['visits', { authorization: `Session ${token}` }, '"authorization"'],
      ['push', { authorization: `Session ${token}` }, null],
      ['identity', { 'authentication-token': token }, '"authentication-token"'],
      ['app', { cookie: 'a=b' }, 'cookie'],
    ];
    for (const [server, headers, violation] of cases) {
      // The platform keeps pushing to this same array, so it is emptied in place; what one case
      // left behind would otherwise fail the next.
      platform.violations.length = 0;
      await call(server, '/anything', headers);
      const expected = violation ? [expect.stringContaining(violation)] : [];
      expect(platform.violations, `${server} ${JSON.stringify(headers)}`).toEqual(expected);
    }
  });

  it('lets only sessions connect, and tells those who have joined what happens', async () => {
    expect(await next(connect('stale'), 'connect_error')).toBeInstanceOf(Error);

    const { user, token } = platform.openSession('nurse');
    const socket = connect(token);
    // `emitWithAck` would hand over only the first acknowledged value, so a callback gathers them
    // all.
    const [, activityId, , clientId] = await new Promise<unknown[]>((resolve) =>
      socket.emit(SocketEvents.joinToApp, { user: user.id }, (...values: unknown[]) =>
        resolve(values),
      ),
    );
    expect([activityId, clientId]).toEqual([expect.any(Number), socket.id]);

    const update = next(socket, SocketEvents.updateConfigPolling);
    changeSettings(platform, { enable_doc_center: '0' });
    expect(await update).toMatchObject({ configurationType: 'updateTenant' });

    const goodbye = next(socket, 'disconnect');
    platform.sessions.expire(user);
    socket.emit(SocketEvents.hello, {});
    // This reason means that the server itself ended the connection; a broken transport would give
    // another.
    expect(await goodbye).toBe('io server disconnect');
  });
});
