/*
 * Checks how a tab compares the build in its own meta tag to the server's, and when it may reload
 * by itself. The stubbed fetch calls `answer` at each request, so a test assigns that variable
 * before it checks. Session storage is emptied first, because claimReload keeps its note there.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { checkBuildUpdate, claimReload } from './build-info';

let answer: () => Response;

beforeEach(() => {
  sessionStorage.clear();
  document.head.innerHTML = '<meta name="build" content="own">';
  vi.stubGlobal('fetch', async () => answer());
});

afterEach(() => {
  document.head.innerHTML = '';
  vi.unstubAllGlobals();
});

it.each([
  { what: 'the same build', served: () => Response.json({ hash: 'own' }), expected: false },
  { what: 'a newer one', served: () => Response.json({ hash: 'new' }), expected: true },
])('compares what the tab runs to $what', async ({ served, expected }) => {
  answer = served;
  // A response's body can be read only once, so this takes one of its own.
  const { hash } = await served().json();
  expect(await checkBuildUpdate()).toEqual({
    hasUpdate: expected,
    currentBuildInfo: { hash: 'own' },
    serverBuildInfo: { hash },
  });
});

it('lets the app start when the check fails', async () => {
  answer = () => new Response('', { status: 502 });
  expect(await checkBuildUpdate()).toMatchObject({
    hasUpdate: false,
    error: 'Server build info not available',
  });
  answer = () => {
    throw new Error('offline');
  };
  expect(await checkBuildUpdate()).toMatchObject({
    hasUpdate: false,
    error: 'Hash check failed: offline',
  });
});

it('reloads by itself once for each build, though the old one keeps coming', () => {
  // The second 'new' finds its own note and is refused; 'newer' replaces that note.
  expect(['new', 'new', 'newer'].map((hash) => claimReload({ hash }))).toEqual([true, false, true]);
});
