/*
 * Drives `TutorialBrowser` through a fake in-app page whose events the tests fire by hand. Scripts
 * meant for that page run in the test's own document, so the back button they add can be clicked
 * there, and fake timers move the waiting forward. `open` builds a fresh page and returns the
 * function that closes it.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { InAppBrowser, InAppBrowserPage } from '../../core/device/in-app-browser';
import { TutorialBrowser } from './tutorial-browser';

/** This test's own page stands in for the one that the phone shows. */
function shownPage() {
  const events = {
    loadStart: new Subject<{ url: string }>(),
    loadStop: new Subject<{ url: string }>(),
    loadError: new Subject<{ url: string; message: string }>(),
    exit: new Subject<void>(),
  };
  // `close` fires `exit` at once, so the clean-up and the tracking that hang on `exit` run in the
  // tests too.
  return {
    ...events,
    // Called indirectly, `eval` runs the code in the global scope, as a script injected into a
    // page would, and gives back its result.
    executeScript: async (code: string) => (0, eval)(code) as unknown,
    insertCss: async () => undefined,
    show: () => undefined,
    hide: () => undefined,
    close: vi.fn(() => events.exit.next()),
  } satisfies InAppBrowserPage;
}

describe('TutorialBrowser', () => {
  const trackActivity = vi.fn();
  let page: ReturnType<typeof shownPage>;

  function open(): () => void {
    page = shownPage();
    TestBed.configureTestingModule({
      providers: [
        { provide: ActivityService, useValue: { trackActivity } },
        { provide: InAppBrowser, useValue: { accepts: () => true, open: () => page } },
      ],
    });
    return TestBed.inject(TutorialBrowser).openTLMSInAppBrowser('https://learn.test');
  }

  beforeEach(() => {
    vi.useFakeTimers();
    // Injected code shares the window with the test, so a call to `window.close` must have no
    // effect here.
    vi.spyOn(window, 'close').mockReturnValue();
  });
  // The document, the storage and `trackActivity` are shared by the tests, so whatever one leaves
  // there would count in the next.
  afterEach(() => {
    vi.useRealTimers();
    vi.clearAllMocks();
    localStorage.clear();
    document.getElementById('tlms-back-button')?.remove();
  });

  it("closes within a second after the page's own way back, and leaves no request behind", async () => {
    localStorage.setItem('tlms_close_request', 'true'); // From a visit that the toolbar ended.
    open();
    page.loadStop.next({ url: 'https://learn.test' });
    // The old request must not close the new visit, even after three seconds.
    await vi.advanceTimersByTimeAsync(3000);
    expect(page.close).not.toHaveBeenCalled();

    document.getElementById('tlms-back-button')!.click();
    await vi.advanceTimersByTimeAsync(1600);
    expect(page.close).toHaveBeenCalledOnce();
    expect(localStorage.getItem('tlms_close_request')).toBe('');
    expect(trackActivity).toHaveBeenCalledOnce();
  });

  it('closes with the page that opened it, and when nothing loads', async () => {
    const closeFirst = open();
    // The second tap of a double tap.
    TestBed.inject(TutorialBrowser).openTLMSInAppBrowser('https://learn.test')();
    expect(page.close).not.toHaveBeenCalled();
    closeFirst();
    expect(page.close).toHaveBeenCalledOnce();

    TestBed.resetTestingModule();
    const close = open();
    // The failed load closes the page already, so the `close()` that follows finds nothing to do
    // and the count stays at one.
    page.loadError.next({ url: '', message: '' });
    close();
    expect(page.close).toHaveBeenCalledOnce();
    expect(vi.getTimerCount()).toBe(0);
  });
});
