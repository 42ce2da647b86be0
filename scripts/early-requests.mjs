import { readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/**
 * Lets the start page ask for what the app's start will wait for, while the app's own code is still
 * on its way. That saves every start a round trip, and a start behind a link four.
 */
export function addEarlyRequests(folder) {
  const file = join(folder, 'index.html');
  const code = `(${requestEarly})()`.replace(/^\s*(\/\/.*\n)?/gm, '');
  // Beside the code, so that its hash in the security policy outlasts a release.
  const chunks = chunksOf(folder, 'app-verify-appless').join(' ');
  const script = `<script data-link-chunks="${chunks}">${code}</script>`;
  writeFileSync(
    file,
    readFileSync(file, 'utf8').replace(/<base [^>]*>/, (base) => base + script),
  );
}

/** The files that a component waits for, apart from the main one. */
export function chunksOf(folder, selector) {
  const code = (name) => readFileSync(join(folder, name), 'utf8');
  const definition = new RegExp(`selectors: ?\\[\\[.${selector}.\\]\\]`);
  const chunks = readdirSync(folder).filter((name) => /^chunk-.*\.js$/.test(name));
  const needed = new Set(chunks.filter((name) => definition.test(code(name))));
  for (const name of needed) {
    for (const [, imported] of code(name).matchAll(/(?:from|import) ?["`]\.\/(chunk-[\w-]+\.js)/g))
      needed.add(imported);
  }
  return [...needed];
}

/**
 * In the page. `core/helpers/early-answer.ts` takes the answers; where this guesses wrong, the app
 * asks by itself.
 */
function requestEarly() {
  const answers = (globalThis.earlyAnswers = {});
  const ask = (name, address, options) => {
    answers[name] = fetch(`assets/${address}`, options).then(async (answer) => {
      // Read at once: the timeout may be over by the time the app has come.
      const body = answer.json();
      await Promise.allSettled([body]);
      return { ok: answer.ok, json: () => body };
    });
    answers[name].catch(() => undefined);
  };
  const isLink = /^(?!.*video).*appless/i.test(location.pathname);
  const texts =
    isLink || localStorage.authToken || sessionStorage.authToken ? 'en.json' : 'en.start.json';
  ask('newestBuild', `build-info.json?t=${Date.now()}`, { signal: AbortSignal.timeout(5000) });
  ask(`assets/i18n/${texts}`, `i18n/${texts}`, {
    cache: 'no-cache',
    credentials: 'omit',
    signal: AbortSignal.timeout(20_000),
  });
  const { linkChunks } = document.currentScript.dataset;
  for (const href of isLink ? linkChunks.split(' ') : []) {
    document.head.append(
      Object.assign(document.createElement('link'), { rel: 'modulepreload', href }),
    );
  }
}
