// jsdom has no media queries, and Ionic asks for them when it starts.
window.matchMedia ??= (media: string) =>
  Object.assign(new EventTarget(), {
    media,
    matches: false,
    onchange: null,
    addListener: () => undefined,
    removeListener: () => undefined,
  }) as MediaQueryList;

// Nor does it scroll, which Ionic's segments do to show the chosen tab.
Element.prototype.scrollTo ??= () => undefined;

// Nor does anything there have a size.
window.ResizeObserver ??= class {
  observe = () => undefined;
  unobserve = () => undefined;
  disconnect = () => undefined;
};

// Its next frame never comes if something asked for one while a test had stopped the clock.
window.requestAnimationFrame = (draw) => window.setTimeout(() => draw(performance.now()), 16);
window.cancelAnimationFrame = (frame) => window.clearTimeout(frame);

// Test files share one page to save time, but not what an earlier one stored there.
localStorage.clear();
sessionStorage.clear();

// The tests run beside the builds, on machines that may be busy with other things too.
vi.setConfig({ testTimeout: 30_000, hookTimeout: 30_000 });
