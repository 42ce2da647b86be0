/** The app goes on without what failed, so the console is the only place that tells. */
export function report(message: string, ...details: unknown[]): void {
  console.error(`[PersistentService] ${message}`, ...details);
}
