import { reports } from './test-counts.mjs';

// What can be checked at the same time: a name for people, the command and its arguments.

// A cached result misses what a change of types in another file has caused: for quick runs only.
const eslintCache = ['--cache', '--cache-location=node_modules/.cache/eslint/'];

export const lintSteps = (paths = ['.'], { isCached = false } = {}) => ({
  format: ['prettier', ['--check', '--cache', '--log-level=warn', ...paths]],
  lint: ['eslint', ['--max-warnings=0', ...(isCached ? eslintCache : []), ...paths]],
  'import circles and crossings': ['node', ['scripts/imports.mjs']],
  'unused files, exports and packages': ['knip', ['--no-progress']],
  'unused texts, lost places in READMEs': ['node', ['scripts/check-references.mjs', '--no-unused']],
});

/** What neither the unit tests nor the builds check on their way. */
export const nodeTypeSteps = {
  'types of the local platform and the browser tests': ['tsc', ['-p', 'tsconfig.node.json']],
};

export const typeSteps = {
  'types of the app and its templates': ['ngc', ['-p', 'tsconfig.spec.json']],
  ...nodeTypeSteps,
};

/** @param folder of the app; the platform's areas share one world, so its tests always run whole */
export const unitSteps = (folder = 'src') => ({
  'unit tests of the app': [
    'ng',
    [
      'test',
      `--include=${folder}/**/*.spec.ts`,
      '--reporters=default',
      '--reporters=json',
      `--output-file=${reports.app}`,
    ],
  ],
  'unit tests of the local platform and the scripts': [
    'vitest',
    [
      'run',
      'local-platform/',
      '.spec.mjs',
      '--globals',
      '--testTimeout=30000',
      '--hookTimeout=30000',
      '--passWithNoTests',
      '--reporter=default',
      '--reporter=json',
      `--outputFile=${reports.platform}`,
    ],
  ],
});

export const buildSteps = {
  'production build': ['node', ['scripts/build.mjs']],
  'gallery of shared pieces': ['node', ['scripts/build-gallery.mjs']],
};
