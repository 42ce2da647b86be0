import { TestBed } from '@angular/core/testing';
import { InAppBrowser } from './in-app-browser';
import { PlatformInfo } from './platform-info';

function browserOn(isNative: boolean): InAppBrowser {
  TestBed.configureTestingModule({
    providers: [{ provide: PlatformInfo, useValue: { isNative } }],
  });
  return TestBed.inject(InAppBrowser);
}

describe('InAppBrowser', () => {
  // Takes the fake `cordova` away again, as the last test needs a phone without the plugin.
  afterEach(() => vi.unstubAllGlobals());

  it.each([
    ['https://store.test/app', true],
    ['mailto:help@larkfield.test', true],
    ['javascript:alert(1)', false],
    [' java\nscript:alert(1)//https://store.test', false],
    ['file:///etc/passwd', false],
  ])('leaves the app for %j: %s', (address, isOpened) => {
    const refused = vi.fn();
    // The spy outlives a row, so the calls of earlier rows are cleared before counting.
    const open = vi.spyOn(window, 'open').mockClear().mockReturnValue(null);
    const browser = browserOn(false);
    browser.refused.subscribe(refused);
    browser.openOutside(address);
    // Exactly one of the two happens: an accepted address opens a window, any other emits
    // `refused`.
    expect([open.mock.calls.length, refused.mock.calls.length]).toEqual(isOpened ? [1, 0] : [0, 1]);
  });

  it('speaks with the page that the phone shows', async () => {
    // A real event target, because the page's streams add their listeners to it.
    const target = new EventTarget();
    const page = Object.assign(target, {
      executeScript: (_script: unknown, done: (results: unknown[]) => void) => done(['value']),
      insertCSS: vi.fn(),
      close: () => target.dispatchEvent(new Event('exit')),
    });
    const open = vi.fn(() => page);
    vi.stubGlobal('cordova', { InAppBrowser: { open } });

    const shown = browserOn(true).open('https://learn.test', {
      location: false,
      enableViewportScale: true,
      closebuttoncaption: 'Back, please',
      toolbarcolor: undefined,
    });
    // Booleans become yes or no, the undefined colour is left out, and the comma in "Back, please"
    // turns into a space, which leaves two.
    expect(open).toHaveBeenCalledWith(
      'https://learn.test',
      '_blank',
      'location=no,enableViewportScale=yes,closebuttoncaption=Back  please',
    );
    expect(await shown?.executeScript('1')).toBe('value');
    const exited = vi.fn();
    shown?.exit.subscribe(exited);
    shown?.close();
    expect(exited).toHaveBeenCalledOnce();
  });

  it('says so when the phone lacks the plugin, and opens a window in a browser', () => {
    expect(() => browserOn(true).open('https://learn.test')).toThrow();

    // The providers can't be changed once the service has been injected, so the module is reset
    // first.
    TestBed.resetTestingModule();
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    expect(browserOn(false).open('https://learn.test')).toBeUndefined();
    expect(open).toHaveBeenCalledWith('https://learn.test', '_blank', 'noopener');
  });
});
