/*
 * Sets the lint rules: type-aware ones for TypeScript, with additions for app code, templates,
 * browser tests and `.mjs` scripts. Much of it steers imports, so that Ionic comes in by its small
 * entry points and its controllers are reached through `core/ui/`. Where several blocks match a
 * file and set the same rule, the later block wins.
 */
import js from '@eslint/js';
import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import tseslint from 'typescript-eslint';

const ionicRoots = ['', '/standalone', '/lazy'].map((entry) => ({
  name: `@ionic/angular${entry}`,
  message: "Import from the part's own path, such as '@ionic/angular/ion-item': the whole is big.",
}));
/** What opens over a page, and what leads to another one, goes through `core/ui/`. */
const ionicControllers = Object.entries({
  nav: "Import from 'core/ui/nav-controller': this one leads away from any page.",
  modal: '`Modals` opens and closes it.',
  popover: '`Modals` opens and closes it.',
  alert: '`Questions` asks, `Failures` tells what has failed.',
  toast: '`CommonService` shows it.',
}).map(([kind, message]) => ({ name: `@ionic/angular/${kind}-controller`, message }));
/**
 * Types are gone after compiling and add nothing to the bundle, so importing them from here is
 * allowed.
 */
const ionicCore = {
  name: '@ionic/core',
  allowTypeImports: true,
  message: "Import from '@ionic/core/components': this entry brings all of Ionic a second time.",
};

export default defineConfig([
  globalIgnores(['dist*', 'android', 'ios', '.angular', 'test-results', 'playwright-report']),
  { linterOptions: { reportUnusedDisableDirectives: 'error' } },
  {
    files: ['**/*.ts'],
    extends: [js.configs.recommended, tseslint.configs.strict, tseslint.configs.stylistic],
    languageOptions: {
      parserOptions: {
        project: [
          'tsconfig.spec.json',
          'tsconfig.node.json',
          'e2e/gallery/tsconfig.json',
          'scripts/bench/empty-app/tsconfig.json',
        ],
      },
    },
    rules: {
      // A promise that nobody waits for loses its error, and in a browser test the check itself.
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      '@typescript-eslint/await-thenable': 'error',
      eqeqeq: ['error', 'smart'],
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          paths: [...ionicRoots, ...ionicControllers, ionicCore],
          patterns: [
            {
              group: ['**/ui/alert-queue'],
              message: '`Questions` asks.',
            },
          ],
        },
      ],
      '@typescript-eslint/consistent-type-definitions': 'off',
      '@typescript-eslint/no-dynamic-delete': 'off',
      '@typescript-eslint/no-empty-function': 'off',
      '@typescript-eslint/no-extraneous-class': ['error', { allowWithDecorator: true }],
      '@typescript-eslint/no-inferrable-types': 'off',
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/no-non-null-assertion': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_' }],
    },
  },
  { files: ['**/*.mjs'], rules: { 'no-unused-vars': 'error' } },
  {
    files: ['src/app/core/ui/*.ts'],
    rules: {
      '@typescript-eslint/no-restricted-imports': ['error', { paths: [...ionicRoots, ionicCore] }],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
  },
  {
    files: ['src/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
  {
    files: ['e2e/**/*.ts'],
    // Playwright reads a fixture's needs from its parameters, even when there are none.
    rules: { 'no-empty-pattern': 'off' },
  },
]);
