import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { createServer, type AddressInfo } from 'node:net';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import type { Readable } from 'node:stream';
import { setTimeout } from 'node:timers/promises';
import { Builder, By, type WebDriver, type WebElement } from 'selenium-webdriver';
import type { AccountName } from '../../local-platform/platform';
import type { RunningPlatform } from '../../local-platform/start';
import { hasWebKit } from '../../scripts/find-browser.mjs';
import { markOpeningOverlays } from './overlays';
import { signedInStore } from './session';
import { expect, test as base } from './test';

export { expect };

/** With it, the kit takes its iOS design. */
const iPhone =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 ' +
  '(KHTML, like Gecko) Version/18.5 Mobile/15E148 Safari/604.1';

/** As every other step has. */
const limit = { timeout: 30_000 };

/** A page in WebKit, the engine of every browser on an iPhone. Each step waits for what it needs. */
export class WebKitPage {
  constructor(readonly driver: WebDriver) {}

  /** Runs in the page, as the body of a function. */
  run<T>(script: string, ...args: unknown[]): Promise<T> {
    return this.driver.executeScript<T>(script, ...args);
  }

  /** Taps what has this name. */
  async tap(name: string): Promise<void> {
    const controls = '*[self::button or self::a or @role="button"]';
    const named = `//${controls}[normalize-space()="${name}" or @aria-label="${name}"]`;
    await expect(async () => (await this.find(named)).click()).toPass(limit);
  }

  field(label: string): Promise<WebElement> {
    const labelled = `@id=//label[normalize-space()="${label}"]/@for`;
    return this.shown(`//*[${labelled} or @aria-label="${label}"]`);
  }

  async type(label: string, text: string): Promise<void> {
    await (await this.field(label)).sendKeys(text);
  }

  async see(text: string): Promise<void> {
    await this.shown(`//*[text()[contains(., "${text}")]]`);
  }

  async shown(path: string): Promise<WebElement> {
    let found: WebElement | undefined;
    await expect(async () => (found = await this.find(path))).toPass(limit);
    return found!;
  }

  /**
   * The last one, because pages that are left stay below the new one until it has slid in. In an
   * overlay that is still opening there is nothing to tap or to draw on yet.
   */
  private async find(path: string): Promise<WebElement> {
    await this.run(`(${markOpeningOverlays})()`);
    const found = await this.driver.findElements(By.xpath(path));
    const visible = await Promise.all(found.map((one) => one.isDisplayed()));
    const last = found[visible.lastIndexOf(true)];
    if (!last) throw new Error(`Nothing on the screen is ${path}`);
    const isOpening = await this.run('return !!arguments[0].closest("[data-opening]")', last);
    if (isOpening) throw new Error(`Still opening is ${path}`);
    return last;
  }
}

export const test = base.extend<{ webKit: WebKitPage }>({
  webKit: async ({ platform, build }, use, test) => {
    await saveData(platform, build, test.outputPath('build'));
    const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '480x900x24'], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    });
    const port = await freePort();
    let service: ChildProcess | undefined;
    let driver: WebDriver | undefined;
    try {
      const [display] = await once(createInterface(screen.stdio[3] as Readable), 'line');
      service = spawn('WebKitWebDriver', [`--port=${port}`], {
        env: { ...process.env, DISPLAY: `:${display}` },
        stdio: 'ignore',
      });
      const address = `http://127.0.0.1:${port}`;
      await expect(() => fetch(`${address}/status`)).toPass(limit);
      driver = await new Builder()
        .usingServer(address)
        .withCapabilities({
          browserName: 'MiniBrowser',
          'webkitgtk:browserOptions': { args: ['--automation', `--user-agent=${iPhone}`] },
        })
        .build();
      // The browser's own bar makes the window somewhat wider.
      await driver.manage().window().setRect({ x: 0, y: 0, width: 390, height: 844 });
      await use(new WebKitPage(driver));
      if (test.status !== test.expectedStatus) {
        const picture = await answerOf(driver.takeScreenshot());
        if (picture) await writeFile(test.outputPath('screen.png'), picture, 'base64');
      }
    } finally {
      await answerOf(driver?.quit());
      service?.kill();
      screen.kill();
    }
  },
});

/**
 * Has the app fetch no area ahead, and no service worker the whole of it, as in Chromium. WebKit has no
 * such settings, and its driver runs nothing before the app does, so the page comes with them.
 */
async function saveData(platform: RunningPlatform, build: string, folder: string): Promise<void> {
  const page = await readFile(join(build, 'browser/index.html'), 'utf8');
  const settings =
    'navigator.connection = { saveData: true }; delete Navigator.prototype.serviceWorker';
  await mkdir(join(folder, 'browser'), { recursive: true });
  await writeFile(
    join(folder, 'browser/index.html'),
    page.replace('<head>', `<head><script>${settings}</script>`),
  );
  platform.release(folder);
}

/** The counterpart of the same function for Chromium. */
export async function openSignedIn(
  page: WebKitPage,
  platform: RunningPlatform,
  account: AccountName,
  path: string,
): Promise<void> {
  const { token } = platform.openSession(account);
  await page.driver.get(`${platform.url}/assets/i18n/en.json`);
  await page.run('Object.assign(localStorage, arguments[0])', signedInStore(token));
  await page.driver.get(platform.url + path);
}

test.skip(!hasWebKit(), 'This machine has no WebKitWebDriver or no Xvfb.');

/** Of a page that hangs, the browser may answer nothing, and the test would never end. */
function answerOf<T>(command?: Promise<T>): Promise<T | void> {
  return Promise.race([command, setTimeout(10_000)]).catch(() => undefined);
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  return port;
}
