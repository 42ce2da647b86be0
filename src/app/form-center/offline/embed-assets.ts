import { readAsDataUrl } from '../../core/helpers/files';
import { markupOf, parsePage } from './page-markup';

const timeoutMs = 20_000;
const styleAddress = /url\(\s*(['"]?)([^'")]+)\1\s*\)/g;

/**
 * The page with its server's scripts, style sheets and pictures inside it. No cache would do: what a
 * sandboxed frame has fetched is not there for the next one. Fails without one of the scripts, since
 * the form would take answers and keep none.
 */
export async function embedAssets(markup: string, pageUrl: string): Promise<string> {
  const page = parsePage(markup);
  const assets = page.querySelectorAll('script[src], img[src], link[rel~="stylesheet"][href]');
  await Promise.all([
    ...Array.from(assets, async (element) => {
      const name = element.localName === 'link' ? 'href' : 'src';
      const address = element.getAttribute(name) ?? '';
      const url = await embedded(address, pageUrl, name === 'href');
      if (element.localName === 'script' && isOfServer(url, pageUrl)) {
        throw new Error(`The script ${url} is missing`);
      }
      element.setAttribute(name, url);
    }),
    ...Array.from(page.querySelectorAll('style'), async (style) => {
      style.textContent = await embedInStyles(style.textContent, pageUrl);
    }),
  ]);
  return markupOf(page);
}

/** A data URL, or the full address of what lies elsewhere or can't be fetched. */
async function embedded(address: string, base: string, isStyleSheet = false): Promise<string> {
  if (address.startsWith('#') || !URL.canParse(address, base)) return address;
  const { href } = new URL(address, base);
  if (!isOfServer(href, base)) return href;
  try {
    const answer = await fetch(href, {
      credentials: 'omit',
      signal: AbortSignal.timeout(timeoutMs),
    });
    if (!answer.ok) return href;
    if (!isStyleSheet) return await readAsDataUrl(await answer.blob());
    const styles = await embedInStyles(await answer.text(), href);
    return await readAsDataUrl(new Blob([styles], { type: 'text/css;charset=utf-8' }));
  } catch {
    return href;
  }
}

function isOfServer(url: string, pageUrl: string): boolean {
  return URL.canParse(url, pageUrl) && new URL(url, pageUrl).origin === new URL(pageUrl).origin;
}

async function embedInStyles(styles: string, base: string): Promise<string> {
  const urls = await Promise.all(
    Array.from(styles.matchAll(styleAddress), ([, , address]) => embedded(address, base)),
  );
  return styles.replace(styleAddress, () => `url("${urls.shift()}")`);
}
