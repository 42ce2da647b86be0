/*
 * Evaluates the generated script texts in the test's own document and checks what they leave
 * there: the popup's visibility, the flags in local storage and the inserted markup. The add-on
 * scripts look up elements that the page script creates, so a body has to be dressed before they
 * can show anything. Fake timers drive the popup's delays, and local storage is emptied after each
 * test because it outlasts the body.
 */
import { InAppBrowserData } from './in-app-browser-data';

const scripts = new InAppBrowserData();
const run = (script: string) => void new Function(script)();
const element = (id: string) => document.getElementById(id)!;
const isPopupShown = () => element('popup-div').style.display === 'block';

function dress(texts: { pageHeading?: string; message?: string } = {}): void {
  // The page script hangs its listeners on the body itself, so emptying the old body would keep
  // them. A new one starts without any.
  document.documentElement.replaceChild(document.createElement('body'), document.body);
  run(scripts.inAppBrowserExec(texts).executeScript);
}

describe('a form page in the in-app browser', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
    document.body.replaceChildren();
  });

  it.each([
    // Whether it outlasts a tap, and the seconds after which it goes by itself
    ['session', true, undefined],
    ['message', false, undefined],
    ['draft', false, 3],
    ['toast', false, 4],
  ])('shows a %s popup for as long as it should', (from, outlastsTap, seconds) => {
    const show = () => run(scripts.addonScript({ message: 'Saved', from }));
    dress();
    show();
    // A popup without an end of its own is watched for 60 seconds. A draft's still shows at 2999
    // ms and has gone at 3000 ms.
    vi.advanceTimersByTime((seconds ?? 60) * 1000 - 1);
    expect(isPopupShown()).toBe(true);
    vi.advanceTimersByTime(1);
    expect(isPopupShown()).toBe(seconds === undefined);

    // This draft popup would close at 3000 ms. The next one replaces it at 2950 ms, and the 100 ms
    // after that run past the old deadline, so a timer that was left running would hide the wrong
    // popup.
    run(scripts.addonScript({ message: 'Saved', from: 'draft' }));
    vi.advanceTimersByTime(2950);
    show();
    // The app's answer to the tap that saved the draft.
    run(scripts.setSessionClear);
    vi.advanceTimersByTime(100);
    expect(isPopupShown()).toBe(!outlastsTap);

    show();
    document.body.click();
    expect(isPopupShown()).toBe(outlastsTap);
    expect(localStorage.getItem('sessionClear')).toBe(String(!outlastsTap));
  });

  it("never takes the last form's Back, Clear or Sign out for its own", () => {
    localStorage.setItem('closeButton', 'close');
    localStorage.setItem('clearForm', 'true');
    localStorage.setItem('forceLogout', 'true');
    const flags = () =>
      [scripts.getCloseButton, scripts.getClearForm, scripts.getForceLogout].map(
        (script) => new Function(`return ${script}`)() as unknown,
      );
    // The values are in storage, yet each script gives null, because the header that marks a
    // dressed page isn't there.
    expect(flags()).toEqual([null, null, null]);
    dress();
    expect(flags()).toEqual([' ', '', 'false']);
  });

  it('takes neither script nor handlers from any text', () => {
    const text = '`\'"); <b>bold</b><img src="x" onerror="steal()"><script>steal()</script>';
    dress({ pageHeading: text, message: text });
    run(scripts.addonScript({ message: text, from: 'message' }));
    run(scripts.addonScript({ message: text, from: 'videoCall' }));
    // One each from the heading, the message bar, the popup and the call notice: harmless markup
    // survives in all four places.
    expect(document.body.querySelectorAll('b')).toHaveLength(4);
    expect(document.body.innerHTML).not.toContain('steal');
  });
});
