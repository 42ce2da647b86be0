/*
 * Looks for a browser, tries to install one, and looks again: the second look decides the result,
 * not what apt-get returned. If there is still none, the caller gets false after a hint on the
 * console, and decides itself whether to stop.
 */
import { findBrowser } from './find-browser.mjs';
import { runAside } from './run.mjs';

/** Installs a browser for the tests where that can be done without asking. */
export async function ensureBrowser() {
  if (!findBrowser() && process.platform === 'linux' && process.getuid() === 0) {
    console.log('Installing a browser for the tests ...');
    await runAside('apt-get', ['update']);
    for (const name of ['chromium-headless-shell', 'chromium']) {
      const args = ['install', '-y', '--no-install-recommends', name];
      const { code } = await runAside('apt-get', args, {
        env: { DEBIAN_FRONTEND: 'noninteractive' },
      });
      // The second package is tried only if the first could not be installed.
      if (code === 0) {
        break;
      }
    }
  }
  if (!findBrowser()) {
    console.error(
      'The browser tests need Chromium or Chrome. Install one (on Debian: "sudo apt-get install ' +
        'chromium"), or set CHROMIUM_PATH to where yours is.',
    );
    return false;
  }
  return true;
}
