import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { checkBuildUpdate, clearCachesAndReload } from './build-info';

const reload = vi.fn();
const deleteCache = vi.fn(() => Promise.resolve(true));
const build = (hash: string) => Response.json({ hash });

/** The browser's HTTP cache answers the plain address until a request goes past it. */
let held: string;
let served: string;
let failing: 'none' | 'server' | 'network';

beforeEach(() => {
  [held, served, failing] = ['old', 'new', 'none'];
  sessionStorage.clear();
  vi.stubGlobal('location', { reload });
  vi.stubGlobal('caches', { keys: () => Promise.resolve(['a', 'b']), delete: deleteCache });
  vi.stubGlobal('fetch', (address: string, { cache }: RequestInit) => {
    if (failing === 'network') return Promise.reject(new Error('offline'));
    if (cache === 'reload') held = served;
    if (!address.includes('?t=')) return Promise.resolve(build(held));
    return Promise.resolve(
      failing === 'server' ? new Response('', { status: 502 }) : build(served),
    );
  });
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

it('replaces an old build by one reload', async () => {
  expect(await checkBuildUpdate()).toEqual({
    hasUpdate: true,
    currentBuildInfo: { hash: 'old' },
    serverBuildInfo: { hash: 'new' },
  });
  void clearCachesAndReload();
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
  expect(deleteCache.mock.calls).toEqual([['a'], ['b']]);
  expect(await checkBuildUpdate()).toEqual({
    hasUpdate: false,
    currentBuildInfo: { hash: 'new' },
    serverBuildInfo: { hash: 'new' },
  });
});

it('does not reload again for the same build when the old file keeps coming', async () => {
  expect((await checkBuildUpdate()).hasUpdate).toBe(true);
  expect((await checkBuildUpdate()).hasUpdate).toBe(false);
  served = 'newer';
  expect((await checkBuildUpdate()).hasUpdate).toBe(true);
});

it('lets the app start when the check fails', async () => {
  failing = 'server';
  expect(await checkBuildUpdate()).toEqual({
    hasUpdate: false,
    currentBuildInfo: { hash: 'old' },
    error: 'Server build info not available',
  });
  failing = 'network';
  expect(await checkBuildUpdate()).toEqual({
    hasUpdate: false,
    error: 'No current build info available',
  });
});

it('reloads although the caches cannot be deleted', async () => {
  deleteCache.mockRejectedValueOnce(new Error('denied'));
  void clearCachesAndReload();
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
});
