/*
 * Drives the polling of `InAppVideoButton` with fake timers against a fake page whose answers each
 * test changes between stretches of 500 ms. What the service hands to `videoInappResponse` is
 * collected in `heard`, and the page's mocks show whether it was hidden and which script ran last.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { InAppBrowserPage } from '../device/in-app-browser';
import { InAppForm, InAppFormScripts } from '../session/in-app-form';
import { SharedService } from '../state/shared-service';
import { InAppVideoButton } from './in-app-video-button';

describe('InAppVideoButton', () => {
  const exit = new Subject<void>();
  let pressed: string | Error;
  let isChanging = false;
  // Either hangs forever, rejects or answers, as a real page may. A script other than `read` also
  // clears the button.
  const executeScript = vi.fn((script: string) => {
    if (isChanging) return new Promise(() => undefined);
    if (script !== 'read') pressed = '';
    return pressed instanceof Error ? Promise.reject(pressed) : Promise.resolve(pressed);
  });
  const page = { exit, executeScript, insertCss: vi.fn(), hide: vi.fn() };
  const heard: string[] = [];

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    heard.length = 0;
    pressed = '';
    const shared = TestBed.inject(SharedService);
    shared.browser.set(page as unknown as InAppBrowserPage);
    shared.videoInappResponse.subscribe((value) => heard.push(value));
    const scripts: Partial<InAppFormScripts> = {
      videoCallPopCustomStyle: 'https://api.test/video.css',
      getVideoCallButton: 'read',
      setVideoCallButton: 'forget',
    };
    TestBed.inject(InAppForm).inAppBrowserData.set(scripts as InAppFormScripts);
    TestBed.inject(InAppVideoButton).inAppBrowserVideoButtonActionExecute();
  });
  afterEach(() => vi.useRealTimers());

  it.each([
    ['acceptCall', 1],
    ['rejectCall', 0],
  ])('hears once that %s was pressed', async (button, hides) => {
    // Failed and unanswered reads must not stop the polling. Were reads queued one behind the
    // other, the hanging ones would block the later answer.
    pressed = new Error('The page is changing');
    await vi.advanceTimersByTimeAsync(500);
    isChanging = true;
    await vi.advanceTimersByTimeAsync(500);
    isChanging = false;
    pressed = button;
    await vi.advanceTimersByTimeAsync(500);
    expect(heard).toEqual([button]);
    expect(page.hide).toHaveBeenCalledTimes(hides);
    // Had polling gone on after the press, the last call would be `read`.
    expect(executeScript).toHaveBeenLastCalledWith('forget');
  });

  it('asks no page that is closed', async () => {
    await vi.advanceTimersByTimeAsync(500);
    exit.next();
    // Drops the calls made while the page was open.
    executeScript.mockClear();
    await vi.advanceTimersByTimeAsync(500);
    expect(executeScript).not.toHaveBeenCalled();
  });
});
