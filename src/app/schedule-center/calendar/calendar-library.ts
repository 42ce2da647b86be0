export const importCalendarLibrary = () => import('./calendar-grid');

/** Has the browser fetch and compile the library without running it. */
export function fetchCalendarLibrary(): void {
  // Only the built `import()` knows the file's name.
  const href = /chunk-[\w-]+\.js/.exec(String(importCalendarLibrary))?.[0];
  if (!href) return;
  document.head.append(
    Object.assign(document.createElement('link'), { rel: 'modulepreload', href }),
  );
}
