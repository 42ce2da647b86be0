/** Puts one store into memory, and gives its records by their key. Work is done in its order. */
export function fakeIndexedDb(): ReadonlyMap<unknown, unknown> {
  const records = new Map<unknown, unknown>();
  // The request is returned before the microtask fills it, which leaves the caller time to set
  // onsuccess.
  const answer = (read: () => unknown, isOver = () => {}) => {
    const request: { result?: unknown; onsuccess?: () => void } = {};
    queueMicrotask(() => {
      request.result = read();
      request.onsuccess?.();
      isOver();
    });
    return request;
  };
  const transaction = () => {
    let running = 0;
    const begun: { objectStore: () => object; oncomplete?: () => void } = {
      objectStore: () => ({
        // Keeps the very object it is given, not a copy as a real database would.
        put: (record: { id: unknown }) => run(() => records.set(record.id, record)),
        get: (id: unknown) => run(() => records.get(id)),
        getAllKeys: () => run(() => [...records.keys()]),
        delete: (id: unknown) => run(() => records.delete(id)),
      }),
    };
    const run = (work: () => unknown) => {
      running++;
      return answer(work, () => {
        // Runs after onsuccess, so a put begun in the handler of a get is already counted: 1, 2,
        // 1, 0, and oncomplete comes once, at the end.
        if (--running === 0) begun.oncomplete?.();
      });
    };
    return begun;
  };
  vi.stubGlobal('indexedDB', { open: () => answer(() => ({ transaction, close: () => {} })) });
  onTestFinished(() => void vi.unstubAllGlobals());
  return records;
}
