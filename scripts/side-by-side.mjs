import { runAside } from './run.mjs';

/**
 * Runs steps at the same time and reports each when it ends: one line when it went well, its whole
 * output when it did not. Returns the names of those that failed.
 */
export async function sideBySide(steps) {
  const failed = [];
  await Promise.all(
    Object.entries(steps).map(async ([name, [command, args, options]]) => {
      const begin = Date.now();
      const { code, output } = await runAside(command, args, options);
      const seconds = ((Date.now() - begin) / 1000).toFixed(1);
      if (code === 0) {
        console.log(`ok      ${name} (${seconds} s)`);
      } else {
        failed.push(name);
        console.log(`FAILED  ${name} (${seconds} s)\n\n${output}\n`);
      }
    }),
  );
  return failed;
}

/** The same as a whole command: it leaves with an error when a step failed. */
export async function onlySideBySide(steps) {
  const failed = await sideBySide(steps);
  process.exitCode = failed.length > 0 ? 1 : 0;
}
