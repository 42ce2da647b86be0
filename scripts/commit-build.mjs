import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './run.mjs';

/**
 * The step that builds the app of another commit, by that commit's own scripts and aside of the working
 * tree. The build stays in an ignored folder, so the next time there is no step.
 */
export function commitBuild(name) {
  const git = (...args) => execFileSync('git', args, { cwd: root, encoding: 'utf8' }).trim();
  const commit = git('rev-parse', '--short=8', '--verify', `${name}^{commit}`);
  const build = `dist-of-${commit}`;
  // The last file that a build writes.
  if (existsSync(join(root, build, 'browser/assets/build-info.json'))) return { commit, build };

  const project = mkdtempSync(join(root, 'dist-source-'));
  process.on('exit', () => rmSync(project, { recursive: true, force: true }));
  git('archive', '--output', join(project, 'source.tar'), commit);
  execFileSync('tar', ['xf', 'source.tar'], { cwd: project });
  // With other packages, that commit's build installs its own.
  const lockFile = (folder) => readFileSync(join(folder, 'package-lock.json'), 'utf8');
  if (lockFile(project) === lockFile(root))
    symlinkSync(join(root, 'node_modules'), join(project, 'node_modules'));
  const options = { cwd: project, env: { DIST: join('..', build) } };
  return { commit, build, step: ['node', ['scripts/build.mjs'], options] };
}
