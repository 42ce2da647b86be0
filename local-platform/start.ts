import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';

import { appBuild } from '../scripts/folders.mjs';
import { Platform } from './platform';
import { answerCall } from './server/answer-call';
import { serveFile } from './static-files';

export interface RunningPlatform extends Platform {
  port: number;
  /** Address of the app. */
  url: string;
  /** Puts a newer build in the place of the app's. The one before stays for the tabs that run it. */
  release(build: string): void;
  close(): Promise<void>;
}

/** Starts the app of a build and its servers on one port; 0 takes any free one. */
export async function startPlatform({
  port = 0,
  build = appBuild,
  platform = new Platform(),
} = {}): Promise<RunningPlatform> {
  const folderOf = (release: string) => resolve(release, 'browser');
  let folders = [folderOf(build)];
  const server = createServer((request, response) => {
    answerCall(platform, request, response, () => serveFile(folders, request, response)).catch(
      (error: NodeJS.ErrnoException) => {
        const hasClientLeft = error.code === 'ECONNRESET';
        if (!hasClientLeft) console.error(`The local platform failed at ${request.url}:`, error);
        response.destroy();
      },
    );
  });
  platform.sockets.attach(server);
  await new Promise<void>((listening, failed) => {
    server.once('error', failed).listen(port, '127.0.0.1', listening);
  });
  const { port: taken } = server.address() as AddressInfo;
  platform.world.links.port = taken;

  return Object.assign(platform, {
    port: taken,
    url: `http://localhost:${taken}`,
    release: (newer: string) => {
      folders = [folderOf(newer), folders[0]];
    },
    close: async () => {
      server.closeAllConnections();
      await platform.sockets.close();
    },
  });
}
