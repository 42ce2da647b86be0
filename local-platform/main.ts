import { startPlatform } from './start';

const usualPort = 4200;

startPlatform({ port: Number(process.env['PORT'] ?? usualPort) }).then(
  ({ url }) => console.log(`\nVorabel runs at ${url}\n`),
  (error: NodeJS.ErrnoException) => {
    console.error(
      error.code === 'EADDRINUSE'
        ? 'Another program uses this port. Choose one yourself: PORT=4300 npm start'
        : error,
    );
    process.exitCode = 1;
  },
);
