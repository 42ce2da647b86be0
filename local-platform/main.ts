/*
 * Starts the platform on PORT, or on 4200 when that is unset, fills it with demo data and prints
 * its address, where its mail arrives and a sign-in line for each demo account. A failed start
 * prints its reason and sets exit code 1.
 */
import { fillDemo } from './demo';
import { startPlatform, type RunningPlatform } from './start';
import { demoAccounts } from './world/people';

const usualPort = 4200;

startPlatform({ port: Number(process.env['PORT'] ?? usualPort) }).then(
  greet,
  (error: NodeJS.ErrnoException) => {
    console.error(
      error.code === 'EADDRINUSE'
        ? 'Another program uses this port. Choose one yourself: PORT=4300 npm start'
        : error,
    );
    process.exitCode = 1;
  },
);

function greet(platform: RunningPlatform): void {
  fillDemo(platform);
  const accounts = Object.entries(demoAccounts).map(([name, id]) => {
    const { username, password } = platform.world.person(id);
    return `  ${name.padEnd(10)} ${username.padEnd(30)} ${password}`;
  });
  console.log(`
Vorabel runs at ${platform.url}
The e-mails and text messages that it sends arrive at ${platform.world.links.to('mail')}

Sign in as
${accounts.join('\n')}
`);
}
