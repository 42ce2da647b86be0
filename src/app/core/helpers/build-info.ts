import { takeEarlyAnswer } from './early-answer';

/** Written anew by every build and served beside it. */
export interface BuildInfo {
  hash: string;
  version?: string;
  buildTime?: string | number;
  timestamp?: number;
}

export interface BuildCheckResult {
  hasUpdate: boolean;
  currentBuildInfo?: BuildInfo;
  serverBuildInfo?: BuildInfo;
  error?: string;
}

const ADDRESS = './assets/build-info.json';

/** Where a tab notes the build that it last reloaded for. */
export const RELOADED_FOR = 'reloadedForBuild';

/** The app's start waits for these answers, so a hanging network must not hold it up. */
const timeoutMs = 5000;

const load = (address: string, cache?: RequestCache) =>
  fetch(address, { cache, signal: AbortSignal.timeout(timeoutMs) });

/**
 * Notes that this tab reloads for the server's build. False when it already did, or when the tab
 * can't remember it: a proxy that keeps serving the old build must not make it reload for ever.
 */
function claimReload(hash: string): boolean {
  try {
    if (sessionStorage.getItem(RELOADED_FOR) === hash) return false;
    sessionStorage.setItem(RELOADED_FOR, hash);
    return true;
  } catch {
    return false;
  }
}

/**
 * Compares the build that this page was served with to the server's newest. An update is reported
 * once for each build and tab, because the caller answers it with a reload.
 */
export async function checkBuildUpdate(): Promise<BuildCheckResult> {
  try {
    // Both at once, because the first screen waits for them.
    const [current, server] = await Promise.allSettled([
      takeEarlyAnswer('ownBuild') ?? load(ADDRESS),
      takeEarlyAnswer('newestBuild') ?? load(`${ADDRESS}?t=${Date.now()}`),
    ]);
    if (current.status === 'rejected' || !current.value.ok) {
      return { hasUpdate: false, error: 'No current build info available' };
    }
    const currentBuildInfo = (await current.value.json()) as BuildInfo;

    if (server.status === 'rejected') throw server.reason;
    if (!server.value.ok) {
      return { hasUpdate: false, currentBuildInfo, error: 'Server build info not available' };
    }
    const serverBuildInfo = (await server.value.json()) as BuildInfo;

    const differs = currentBuildInfo.hash !== serverBuildInfo.hash;
    const hasUpdate = differs && claimReload(serverBuildInfo.hash);
    return { hasUpdate, currentBuildInfo, serverBuildInfo };
  } catch (error) {
    const text = error instanceof Error ? error.message : String(error);
    return { hasUpdate: false, error: `Hash check failed: ${text}` };
  }
}

/** Never settles, so that whoever waits for it stops there while the page reloads. */
export async function clearCachesAndReload(): Promise<never> {
  try {
    if ('caches' in globalThis) {
      const names = await caches.keys();
      await Promise.all(names.map((name) => caches.delete(name)));
    }
    // The browser's HTTP cache is not among these caches and may still hold the old build's file.
    await load(ADDRESS, 'reload');
  } catch {
    // The reload itself is what counts.
  }
  location.reload();
  return new Promise<never>(() => undefined);
}
