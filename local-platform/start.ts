import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';

import { serverOfHost, type ServerName } from './server/servers';
import { serveFile } from './static-files';

export interface RunningPlatform {
  port: number;
  /** Address of the app. */
  url: string;
  close(): Promise<void>;
}

/** Starts the app and its servers on one port; 0 takes any free one. */
export async function startPlatform({ port = 0 } = {}): Promise<RunningPlatform> {
  const appFolder = resolve(process.env['DIST'] ?? 'dist', 'browser');
  const servers: Partial<Record<ServerName, RequestListener>> = {
    app: (request, response) => void serveFile(appFolder, request, response),
  };

  const server = createServer((request, response) => {
    const answer = servers[serverOfHost(request.headers.host)];
    if (answer) {
      answer(request, response);
    } else {
      response.writeHead(501).end();
    }
  });
  await new Promise<void>((listening, failed) => {
    server.once('error', failed).listen(port, '127.0.0.1', listening);
  });
  const { port: taken } = server.address() as AddressInfo;

  return {
    port: taken,
    url: `http://localhost:${taken}`,
    close: () =>
      new Promise((closed) => {
        server.close(() => closed());
        server.closeAllConnections();
      }),
  };
}
