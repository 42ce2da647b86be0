import type { Page } from '@playwright/test';

interface Snapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]]; edge_types: [string[]] } };
  nodes: number[];
  edges: number[];
  strings: string[];
}

const edgeSize = 3;

/** The test's own scripts remember what it looked for; compiled code holds the app's own texts. */
const notTheApps = /^(InjectedScript|UtilityScript|system \/ (Script|FeedbackVector))$/;

async function takeSnapshot(page: Page): Promise<Snapshot> {
  const devtools = await page.context().newCDPSession(page);
  const chunks: string[] = [];
  devtools.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk));
  await devtools.send('HeapProfiler.takeHeapSnapshot');
  await devtools.detach();
  return JSON.parse(chunks.join('')) as Snapshot;
}

/**
 * The texts in the page's memory that match, each with the chain of references that holds it.
 *
 * What only the browser holds does not count, since no page can let go of it: removed elements that
 * it keeps for Undo or as the last under the pointer, and the last text a pattern was tried on.
 */
export async function textsInMemory(page: Page, wanted: RegExp): Promise<string[]> {
  const { snapshot, nodes, edges, strings } = await takeSnapshot(page);
  const { node_fields: fields, node_types, edge_types } = snapshot.meta;
  const [name, type, edgeCount, detachedness] = ['name', 'type', 'edge_count', 'detachedness'].map(
    (field) => fields.indexOf(field),
  );
  const nameOf = (node: number) => strings[nodes[node + name]];
  const typeOf = (node: number) => node_types[0][nodes[node + type]];
  const isBrowsers = (node: number) => ['native', 'synthetic'].includes(typeOf(node));
  const isRemoved = (node: number) => nodes[node + detachedness] === 2;

  const firstEdge = new Uint32Array(nodes.length);
  for (let node = 0, edge = 0; node < nodes.length; node += fields.length) {
    firstEdge[node] = edge;
    edge += nodes[node + edgeCount] * edgeSize;
  }

  // Breadth first, so that each chain is the shortest.
  const reached = new Map([[0, { from: 0, by: '' }]]);
  for (const node of reached.keys()) {
    for (let place = 0; place < nodes[node + edgeCount]; place++) {
      const edge = firstEdge[node] + place * edgeSize;
      const [kind, next] = [edge_types[0][edges[edge]], edges[edge + 2]];
      if (kind === 'weak' || reached.has(next)) continue;
      const by = ['element', 'hidden'].includes(kind) ? '' : strings[edges[edge + 1]];
      const isLeftToBrowser = isBrowsers(node) && !isRemoved(node) && isRemoved(next);
      if (isLeftToBrowser || typeOf(next) === 'code' || notTheApps.test(nameOf(next))) continue;
      if (/regexp_last_match_info|WeakMap/.test(by)) continue;
      reached.set(next, { from: node, by });
    }
  }

  const chainTo = (node: number): string => {
    const { from, by } = reached.get(node)!;
    return node ? `${chainTo(from)} .${by} ${nameOf(node).slice(0, 50)}` : '';
  };
  return [...reached.keys()]
    .filter((node) => typeOf(node) === 'string' && wanted.test(nameOf(node)))
    .map(chainTo);
}

/** Bytes of the page's objects, without the code that the engine compiles as functions get hot. */
export async function dataInMemory(page: Page): Promise<number> {
  const { snapshot, nodes } = await takeSnapshot(page);
  const { node_fields: fields, node_types } = snapshot.meta;
  const [type, size] = ['type', 'self_size'].map((field) => fields.indexOf(field));
  let bytes = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    const isData = !['code', 'native'].includes(node_types[0][nodes[node + type]]);
    if (isData) bytes += nodes[node + size];
  }
  return bytes;
}
