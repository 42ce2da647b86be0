/** Of all tabs, one at a time does the work of this name; the others wait. */
export async function inOneTab<T>(name: string, work: () => Promise<T>): Promise<T> {
  // Browsers have locks only on secure pages.
  const { locks } = navigator as Partial<Navigator>;
  return locks ? await locks.request(name, work) : work();
}
