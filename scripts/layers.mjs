const app = 'src/app/';
const layers = ['core', 'shared-ui', 'auth', 'shell'];

/** The folders of core from the bottom up: each imports only from those before it. */
const coreFolders = [
  'constants',
  'helpers',
  'areas',
  'config',
  'device',
  'state',
  'storage',
  'http',
  'server-config',
  'ui',
  'unsent',
  'graphql',
  'socket',
  'permissions',
  'activity',
  'captcha',
  'learning',
  'files',
  'documents',
  'inbox',
  'people',
  'session',
  'push',
  'video',
  'interceptors',
];

const atStart = /^src\/app\/(core|shell\/start|shell\/wiring|auth\/login)\/.*(?<!\.spec)\.ts$/;
const tablesOfAllAreas = /\/(constants\/activity-names|config\/config-values)\.ts$/;

/** Why one file must not import another in this way, or nothing when it may. */
export function crossing(file, { target, isLazy, isType }) {
  const from = placeOf(file);
  const to = placeOf(target);

  if (file.startsWith('e2e/gallery/')) {
    return undefined; // It is an app of its own, made of this one's pieces.
  }
  if (file === 'local-platform/completeness.spec.ts' && target.includes('/core/graphql/')) {
    return undefined; // It holds the app's GraphQL documents against the platform's schemas.
  }
  if (file === 'local-platform/areas/visits/series-model.spec.ts') {
    return undefined; // It plays what the app's rules make of a series against the platform.
  }
  if (!file.startsWith('src/')) {
    const isShared =
      !target.startsWith('src/') ||
      /^src\/(app\/core\/constants|assets|environments)\//.test(target);
    return isShared || isType
      ? undefined
      : 'outside the app, only constants, assets, environments and types of the app may be imported';
  }
  if (!target.startsWith('src/')) {
    return 'the app must not depend on what stands in for its servers';
  }
  if (/^src\/app\/[^/]+\/index\.ts$/.test(file) && !isLazy && /-page\.ts$/.test(target)) {
    return "a page in an area's index.ts would load with everyone who uses the index";
  }
  if (atStart.test(file) && tablesOfAllAreas.test(target) && !isLazy && !isType) {
    return 'the first screen would wait for a big table: core-activities.ts, core-texts.ts and local-config.ts have what it needs';
  }
  if (from === 'core' && to === 'core') {
    return crossingInCore(file, target);
  }
  if (!from || !to || from === to) {
    return undefined;
  }
  switch (from) {
    case 'core':
      return 'core stands on nothing but itself';
    case 'shared-ui':
      return to === 'core' ? undefined : 'shared-ui may import core only';
    case 'auth':
      return ['core', 'shared-ui'].includes(to)
        ? undefined
        : 'auth may import core and shared-ui only';
    case 'shell':
      return layers.includes(to) || isLazy
        ? undefined
        : 'the shell loads areas when they are first opened: use import()';
    default:
      return ['core', 'shared-ui'].includes(to) || target === `${app}${to}/index.ts`
        ? undefined
        : 'an area may import core, shared-ui and the index.ts of other areas only';
  }
}

/** A test may put together whatever its subject works with. */
function crossingInCore(file, target) {
  if (file.endsWith('.spec.ts')) return undefined;
  const [from, to] = [file, target].map((path) => path.split('/')[3]);
  const unknown = [from, to].find((folder) => !coreFolders.includes(folder));
  if (unknown) return `give core/${unknown} its place in the list of scripts/layers.mjs`;
  return coreFolders.indexOf(to) > coreFolders.indexOf(from)
    ? `core/${from} lies below core/${to}: see the list in scripts/layers.mjs`
    : undefined;
}

/** The layer or area that a file of the app belongs to. */
function placeOf(file) {
  return file.startsWith(app) ? file.slice(app.length).split('/')[0] : undefined;
}
