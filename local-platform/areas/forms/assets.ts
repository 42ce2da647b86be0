/*
 * Serves the scripts, styles and pictures of the form pages from one folder, under the addresses
 * at which the pages and the app expect them.
 */
import { readFileSync } from 'node:fs';
import { extname, join } from 'node:path';

import { Answer, type Route } from '../../server/route';

/**
 * A file with a new extension needs an entry here, or its content type is undefined.
 */
const contentTypes: Record<string, string> = {
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
};

function asset(name: string, address: Pick<Route, 'server' | 'prefix'>): Route {
  return {
    ...address,
    method: 'GET',
    endpoint: name,
    open: true,
    // Read anew on each request, so an edited file shows without a restart. The path is relative
    // to the working directory.
    answer: () =>
      new Answer(200, readFileSync(join('local-platform/areas/forms/page', name)), {
        'Content-Type': contentTypes[extname(name)],
      }),
  };
}

export const assetRoutes: Route[] = [
  ...['fields.js', 'online.js', 'offline.js', 'form.css', 'pain-scale.svg'].map((name) =>
    asset(name, { server: 'forms', prefix: '/assets/' }),
  ),
  // The app dresses the page with these two in a phone's in-app browser.
  asset('video-style.css', { prefix: '/webapp/www/css/' }),
  asset('header-bottom-bg.png', { prefix: '/webapp/www/img/' }),
];
