/*
 * Walks the TypeScript files of the app, the local platform and the end-to-end tests, and parses
 * each one into a list of its relative imports. That map feeds three checks: each single import
 * against the layer rules, what the first load pulls in, and circles. All complaints are printed
 * together, and one is enough for exit code 1.
 */
import { existsSync, readFileSync, readdirSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import ts from 'typescript';
import { crossing } from './layers.mjs';
import { root } from './run.mjs';

// Checks how the project's files import each other: no circles, and only along the layers.

const files = ['src', 'local-platform', 'e2e'].flatMap((folder) =>
  readdirSync(resolve(root, folder), { recursive: true })
    .map((name) => join(folder, name))
    .filter((name) => name.endsWith('.ts')),
);
const imports = new Map(files.map((file) => [file, importsOf(file)]));

const complaints = [
  ...files.flatMap((file) =>
    imports.get(file).flatMap((one) => {
      const reason = one.isMissing ? 'no such file' : crossing(file, one);
      return reason ? [`${file}:${one.line}  ${reason} (${one.target})`] : [];
    }),
  ),
  ...bigTablesAtStart(),
  ...circles().map(
    (circle) => `Import circle: ${[...circle, circle[0]].join('\n            -> ')}`,
  ),
];
console.log(complaints.join('\n'));
process.exitCode = complaints.length > 0 ? 1 : 0;

/** The project's own files that a file imports, with how it does so. */
function importsOf(file) {
  const source = ts.createSourceFile(file, readFileSync(resolve(root, file), 'utf8'), {
    languageVersion: ts.ScriptTarget.Latest,
    jsDocParsingMode: ts.JSDocParsingMode.ParseNone,
  });
  // Packages don't count: `add` drops specifiers that don't begin with a dot. A file that isn't
  // found keeps its joined path as the target, so the complaint can name it.
  const found = [];
  const add = (node, specifier, how) => {
    if (!specifier.text.startsWith('.')) return;
    const path = join(dirname(file), specifier.text);
    const target = fileOf(path);
    const line = source.getLineAndCharacterOfPosition(node.getStart(source)).line + 1;
    found.push({ target: target ?? path, line, isMissing: !target, ...how });
  };
  const visit = (node) => {
    if ((ts.isImportDeclaration(node) || ts.isExportDeclaration(node)) && node.moduleSpecifier) {
      add(node, node.moduleSpecifier, { isType: isTypeOnly(node) });
    } else if (
      ts.isCallExpression(node) &&
      node.expression.kind === ts.SyntaxKind.ImportKeyword &&
      ts.isStringLiteralLike(node.arguments[0])
    ) {
      add(node, node.arguments[0], { isLazy: true });
    }
    ts.forEachChild(node, visit);
  };
  visit(source);
  return found;
}

/** Whether nothing of the import is left when the program runs. */
function isTypeOnly(node) {
  // `import { type A, type B }` counts as type-only, `import { type A, b }` doesn't, nor does a
  // bare `import './x'`, which runs the file. A default import next to the braces also makes it a
  // real one.
  const clause = ts.isImportDeclaration(node) ? node.importClause : node;
  const names = ts.isImportDeclaration(node) ? clause?.namedBindings : clause.exportClause;
  const elements = names?.elements ?? [];
  return !!(
    clause?.isTypeOnly ||
    (!clause?.name && elements.length > 0 && elements.every((element) => element.isTypeOnly))
  );
}

function fileOf(path) {
  // Only candidates with an extension count, so that a folder isn't taken for a file: `../http`
  // tries `../http.ts`, then `../http/index.ts`.
  return [path, `${path}.ts`, join(path, 'index.ts')]
    .filter((candidate) => /\.\w+$/.test(candidate))
    .find((candidate) => existsSync(resolve(root, candidate)));
}

/** One circle for each group of files that import each other, at start or with `import()`. */
function circles() {
  const found = [];
  const done = new Set();
  // The trail holds the files on the way here. With a, b, c on it and c importing b, the slice is
  // b, c. A file is done only after its imports, so it is still found on the trail until then.
  const visit = (file, trail) => {
    const start = trail.indexOf(file);
    if (start >= 0) {
      found.push(trail.slice(start));
    } else if (!done.has(file)) {
      for (const { target, isType } of imports.get(file) ?? []) {
        if (!isType) {
          visit(target, [...trail, file]);
        }
      }
      done.add(file);
    }
  };
  files.forEach((file) => visit(file, []));
  return found;
}

/** These hold every area's entries, so nothing in the first load may import them. */
function bigTablesAtStart() {
  const startParts = {
    'api-endpoints.ts': 'StartEndpoints',
    'app-constants.ts': 'StartConstants',
    'config-keys.ts': 'StartConfigKeys',
  };
  const found = [];
  // The set grows while the loop runs over it, and the loop reaches what is added, so this follows
  // the imports of imports.
  const atStart = new Set([join('src', 'main.ts')]);
  for (const file of atStart) {
    for (const { target, line, isLazy, isType } of imports.get(file) ?? []) {
      if (isLazy || isType) continue;
      const startPart = startParts[basename(target)];
      if (startPart) {
        found.push(`${file}:${line}  this file is in the first load: use ${startPart}`);
      } else {
        atStart.add(target);
      }
    }
  }
  return found;
}
