import { readFileSync } from 'node:fs';

import { securityPolicy } from '../scripts/security-policy.mjs';
import { localEnvironment } from '../src/environments/environment';

/** What docs/deployment.md has a web server do, so that the app stands behind it every day. */
const nginx = find(/```nginx\n([^]*?)```/, readFileSync('docs/deployment.md', 'utf8'))[1];

const [, unchanging, keptForEver] = find(/"~(\^.*)" "(.*)";/, nginx);
const [, notFound] = find(/if \(\$uri ~ (.*)\) \{\s*return 404;/, nginx);
const headers = [...nginx.matchAll(/add_header (\S+) (?:"(.*?)"|(\S+?))(?: always)?;/g)];

/** Whether an address without a file is one of the app's pages. */
export const isPage = (path: string) => !new RegExp(notFound).test(path);

/** @param page the file, if it is a page */
export function headersOf(path: string, port: number, page?: string): Record<string, string> {
  const variables: Record<string, string> = {
    $caching: new RegExp(unchanging).test(path) ? keptForEver : 'no-cache',
    $security_policy: page ? securityPolicy(page, localEnvironment(String(port))) : '',
  };
  return Object.fromEntries(
    headers
      .map(([, name, quoted, plain]) => [name, quoted ?? variables[plain] ?? plain])
      .filter(([, value]) => value),
  );
}

function find(pattern: RegExp, text: string): RegExpExecArray {
  const found = pattern.exec(text);
  if (!found) throw new Error(`docs/deployment.md has no ${pattern}`);
  return found;
}
