// jsdom has no media queries, and Ionic asks for them when it starts.
window.matchMedia ??= (media: string) =>
  Object.assign(new EventTarget(), {
    media,
    matches: false,
    onchange: null,
    addListener: () => undefined,
    removeListener: () => undefined,
  }) as MediaQueryList;

// Test files share one page to save time, but not what an earlier one stored there.
localStorage.clear();
sessionStorage.clear();
