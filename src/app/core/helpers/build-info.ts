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

/** Where a tab notes the build that it last reloaded for by itself. */
export const RELOADED_FOR = 'reloadedForBuild';

/** The app's start waits for the answer, so a hanging network must not hold it up. */
const timeoutMs = 5000;

const loadNewest = () =>
  fetch(`${ADDRESS}?t=${Date.now()}`, { signal: AbortSignal.timeout(timeoutMs) });

/** Stands in the page, because the file beside it is another build's as soon as there is one. */
function ownBuild(): BuildInfo | undefined {
  const hash = document.querySelector<HTMLMetaElement>('meta[name="build"]')?.content;
  return hash ? { hash } : undefined;
}

/** Compares the build that this tab runs to the server's newest. */
export async function checkBuildUpdate(): Promise<BuildCheckResult> {
  const currentBuildInfo = ownBuild();
  if (!currentBuildInfo) {
    return { hasUpdate: false, error: 'No current build info available' };
  }
  try {
    const answer = await (takeEarlyAnswer('newestBuild') ?? loadNewest());
    if (!answer.ok) {
      return { hasUpdate: false, currentBuildInfo, error: 'Server build info not available' };
    }
    const serverBuildInfo = (await answer.json()) as BuildInfo;
    const hasUpdate = currentBuildInfo.hash !== serverBuildInfo.hash;
    return { hasUpdate, currentBuildInfo, serverBuildInfo };
  } catch (error) {
    const text = error instanceof Error ? error.message : String(error);
    return { hasUpdate: false, currentBuildInfo, error: `Hash check failed: ${text}` };
  }
}

/** Whether this tab has reloaded for that build by itself, and got the old one all the same. */
export function hasReloadedFor(build: BuildInfo | undefined): boolean {
  return sessionStorage.getItem(RELOADED_FOR) === build?.hash;
}

/**
 * Notes that this tab reloads for the server's build. False when it already did, or when the tab
 * can't remember it: a proxy that keeps serving the old build must not make it reload for ever.
 */
export function claimReload(build: BuildInfo | undefined): boolean {
  try {
    if (!build || hasReloadedFor(build)) return false;
    sessionStorage.setItem(RELOADED_FOR, build.hash);
    return true;
  } catch {
    return false;
  }
}

/**
 * Has the caches give way to the newest build, and starts it. Nothing is deleted, because other tabs
 * live on what the service worker keeps: asked for a file that has changed since, it leaves new pages
 * to the server until it has fetched the newest build itself.
 *
 * Never settles, so that whoever waits for it stops there while the page reloads.
 */
export async function clearCachesAndReload(): Promise<never> {
  await loadNewest().catch(() => undefined);
  location.reload();
  return new Promise<never>(() => undefined);
}
