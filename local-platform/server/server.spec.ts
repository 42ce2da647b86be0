/*
 * Starts small platforms from handmade areas and checks, mostly from the client's side, how calls,
 * GraphQL fields and socket events are routed, answered and refused. The helpers keep the running
 * platform and the connected socket in shared variables, so that the clean-up after a test can
 * close them even when an expectation failed. Tests of the constructor and of the rooms need no
 * server and start none.
 */
import type { Socket } from 'socket.io-client';

import { SocketEvents } from '../../src/app/core/constants/socket-events';
import type { Area } from '../area';
import { Platform } from '../platform';
import { startPlatform, type RunningPlatform } from '../start';
import { Answer, Refusal, type Call, type Route } from './route';
import { SocketRooms } from './socket-rooms';
import { callServer, connectSocket } from './testing';

const { formPolling, hello, isConnected, joinToApp } = SocketEvents;

let platform: RunningPlatform | undefined;
let socket: Socket | undefined;

// The platform is unset once closed, so that a following test which starts none does not close it
// again.
afterEach(async () => {
  socket?.disconnect();
  await platform?.close();
  platform = undefined;
});

async function start(area: Area): Promise<RunningPlatform> {
  platform = await startPlatform({ platform: new Platform([area]) });
  return platform;
}

function connect(running: RunningPlatform): Socket {
  socket = connectSocket(running, running.openSession('nurse').token);
  return socket;
}

/**
 * Open, so calls need no session, and with the prefix "/", so the endpoint lies at the root
 * instead of below the main API's usual path.
 */
function route(endpoint: string, answer: (call: Call) => unknown = () => ''): Route {
  return { method: 'POST', prefix: '/', endpoint, open: true, answer };
}

it.each<[string, Area, Area]>([
  ['route', { routes: [route('rooms/{id}')] }, { routes: [route('/rooms/{roomId}?all=1')] }],
  ['socket event', { events: { [hello]: vi.fn() } }, { events: { [hello]: vi.fn() } }],
  [
    'GraphQL field',
    { graphql: [{ endpoint: 'default', schema: '', answers: { sites: vi.fn() } }] },
    { graphql: [{ endpoint: 'default', schema: '', answers: { sites: vi.fn() } }] },
  ],
])('does not start with two handlers of one %s', (kind, first, second) => {
  // The first area has to pass alone, which shows that the error comes from the pair.
  expect(() => new Platform([first])).not.toThrow();
  expect(() => new Platform([first, second])).toThrow(kind);
});

describe('calls', () => {
  it('keep every value of a list, and the fields and files of an upload', async () => {
    const running = await start({ routes: [route('upload')] });
    const form = new FormData();
    form.append('comment', 'My pump');
    form.append('tags[]', '4');
    form.append('photo', new File(['pixels'], 'pump.png', { type: 'image/png' }));
    await callServer(running, 'api', '/upload?id=1&id=2', { method: 'POST', body: form });

    const [{ queryLists, body, files }] = running.requests;
    expect(queryLists).toEqual({ id: ['1', '2'] });
    // The field "tags[]" was sent once and is still a list because of its brackets, while
    // "comment" stays plain text.
    expect(body).toEqual({ comment: 'My pump', tags: ['4'] });
    expect(files).toEqual([
      { field: 'photo', name: 'pump.png', type: 'image/png', bytes: Buffer.from('pixels') },
    ]);
  });

  it('get a streamed answer before it has ended', async () => {
    // The promise's executor runs at once, so `finish` is the real resolver before the generator
    // can wait for it.
    let finish = () => {};
    const finished = new Promise<void>((resolve) => (finish = resolve));
    async function* chunks() {
      yield 'first';
      await finished;
      yield 'last';
    }
    const running = await start({ routes: [route('news', () => new Answer(200, chunks()))] });
    const answer = await callServer(running, 'api', '/news', { method: 'POST' });
    const reader = answer.body!.pipeThrough(new TextDecoderStream()).getReader();
    // This read must succeed while the generator still waits. A server that gathered the whole
    // answer first would hang here, since `finish` is called only afterwards.
    expect((await reader.read()).value).toBe('first');
    finish();
    expect((await reader.read()).value).toBe('last');
  });
});

describe('socket events', () => {
  it('are refused with an answer, also by an async handler, and unknown ones are noted', async () => {
    const refuse = () => Promise.reject(new Refusal(403, 'Not you.'));
    const running = await start({ events: { [joinToApp]: refuse } });
    // `emit` returns the socket itself. The unknown event goes out first on the same connection,
    // so it has been noted by the time the second one is acknowledged.
    const client = connect(running).emit('joinToAp', {});
    expect(await client.emitWithAck(joinToApp, {})).toEqual({
      success: false,
      status: 403,
      message: 'Not you.',
    });
    expect(running.unanswered).toEqual(['socket event joinToAp']);
  });

  // In the first round the handler never runs. In the second it counts 1 and its event arrives,
  // but not its acknowledgement. In the third it counts 2, and only the acknowledgement arrives.
  it('are lost, or lose their acknowledgement, for as long as a test wishes', async () => {
    let handled = 0;
    const running = await start({
      events: {
        [isConnected]: () => [],
        [joinToApp]: (client) => {
          client.send(formPolling, ++handled);
          return ['true', handled, client.user.id];
        },
      },
    });
    const heard: string[] = [];
    const client = connect(running).on(formPolling, (count) => heard.push(`event ${count}`));
    const { faults } = running;
    for (const startFault of [
      () => faults.swallowEvent(joinToApp),
      () => faults.swallowAcknowledgement(joinToApp),
      () => faults.swallowEvent(formPolling),
    ]) {
      const fault = startFault();
      client.emit(joinToApp, {}, (_status: string, count: number) => heard.push(`ack ${count}`));
      // This round trip is a barrier: it follows joinToApp on the same connection, so whatever
      // that event caused has arrived before the fault ends.
      await client.emitWithAck(isConnected);
      fault.end();
    }
    expect(heard).toEqual(['event 1', 'ack 2']);
  });
});

// Rooms are compared as text, so 1 and "1" are the same. Joining "1" again makes it the latest
// room, and leaving it brings back "2".
it('knows all rooms of a connection, and the one that it joined last', () => {
  const rooms = new SocketRooms<string>();
  rooms.join('phone', 1);
  rooms.join('phone', '2');
  rooms.join('desk', 2);
  rooms.join('phone', '1');
  expect([rooms.clientsIn(2), rooms.lastOf('phone')]).toEqual([['phone', 'desk'], '1']);
  rooms.leave('phone', 1);
  expect([rooms.clientsIn(1), rooms.lastOf('phone')]).toEqual([[], '2']);
});

it('asks a session for one purpose before every call, field and event', async () => {
  // One mock stands behind the route, the field and the event, so a single check at the end proves
  // that none of them ran.
  const answer = vi.fn(() => 'secret');
  const schema = 'extend type Query { sites: String }';
  const running = await start({
    routes: [{ method: 'POST', prefix: '/', endpoint: 'rooms/{id}', answer }],
    graphql: [{ endpoint: 'default', schema, answers: { sites: answer } }],
    events: { [joinToApp]: answer as never },
  });
  const session = running.openSession('nurse');
  const seen: unknown[] = [];
  // Notes what it was asked, then refuses, as the comma expression yields its last value, false.
  session.allows = (name, values) => (seen.push([name, values['id']]), false);

  // The main API and GraphQL read the token from different headers, so both are sent.
  const headers = { 'authentication-token': session.token, authorizationtoken: session.token };
  const post = async (path: string, body: object) => {
    const init = { method: 'POST', headers, body: JSON.stringify(body) };
    return (await callServer(running, 'api', path, init)).text();
  };
  socket = connectSocket(running, session.token);
  // The awaits run one after another, which fixes the order of `seen`. The acknowledgement is
  // turned into text so that it can be searched like the other replies.
  const replies = [
    await post('/rooms/7', {}),
    await post('/rooms/7?id=7', { id: 8 }),
    await post('/rooms/7?id=8&id=7', {}),
    await post('/graphql', { query: '{ sites }' }),
    JSON.stringify(await socket.emitWithAck(joinToApp, { id: 7 })),
  ];
  expect(replies.filter((reply) => reply.includes('Your link does not allow this.'))).toHaveLength(
    5,
  );
  // The id is passed on only when its sources agree. Path 7 with body 8 gives undefined, and so
  // does "id=8&id=7", although its last value matches the path.
  expect(answer).not.toHaveBeenCalled();
  // Whoever gives two ids may mean either.
  expect(seen).toEqual([
    ['rooms/{id}', '7'],
    ['rooms/{id}', undefined],
    ['rooms/{id}', undefined],
    ['sites', undefined],
    [joinToApp, 7],
  ]);
});
