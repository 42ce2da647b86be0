import { ServerHosts, type ServerName } from '../server/servers';

/** Makes every link that the servers hand out. */
export class Links {
  /** Known once the platform listens: after the seeds, so these store names, not links. */
  port = 0;

  to(server: ServerName, path = '', query: Record<string, string | number> = {}): string {
    const search = new URLSearchParams(
      Object.entries(query).map(([name, value]) => [name, String(value)]),
    ).toString();
    const origin = `http://${ServerHosts[server]}:${this.port}`;
    return `${origin}/${path.replace(/^\//, '')}${search && `?${search}`}`;
  }
}
