/*
 * Runs the idle time-out on fake timers: a test signs a user in, lets seconds pass and looks at
 * which questions are open and with what reason `forceLogout` was called. The countdown is a fake
 * whose answers the test gives, and the fake logout removes the user as well. Two inner groups
 * repeat this for an app that was behind for a while and for a form open in the in-app browser,
 * where the end of the session waits for a draft.
 */
import { TestBed } from '@angular/core/testing';
import { Subject, firstValueFrom } from 'rxjs';
import { Activity, ActivityService } from '../activity/activity-service';
import { ActivityNames } from '../constants/activity-names';
import { InAppBrowserPage } from '../device/in-app-browser';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { CommonService } from '../ui/common-service';
import { InAppForm } from './in-app-form';
import { LogoutService } from './logout-service';
import { OpenCountdown, SESSION_COUNTDOWN, SessionCountdown } from './session-countdown';
import { SessionService } from './session-service';
import { SessionTabs } from './session-tabs';
import { SessionTimeout } from './session-timeout';
import { UpdatePrompt } from './update-prompt';

/** The countdown popover; `answer` is the user's tap, or nothing when something else closes it. */
class FakeCountdown implements OpenCountdown {
  isOpen = false;
  /**
   * A `Subject` keeps nothing for late listeners, so whoever waits for the close must have called
   * `onDidDismiss` before the answer is given.
   */
  private readonly closed = new Subject<{ data?: boolean }>();

  async present(): Promise<void> {
    this.isOpen = true;
  }
  answer(data?: boolean): void {
    this.isOpen = false;
    this.closed.next({ data });
  }
  /**
   * Closing from the code carries no `data`, which sets it apart from a tap on yes or no.
   */
  async dismiss(): Promise<boolean> {
    this.answer();
    return true;
  }
  onDidDismiss = () => firstValueFrom(this.closed);
}

class FakeCountdowns implements SessionCountdown {
  /**
   * Closed questions stay in the list, so tests can tell one that was reopened from one that was
   * never closed.
   */
  readonly made: FakeCountdown[] = [];

  async create(): Promise<FakeCountdown> {
    this.made.push(new FakeCountdown());
    return this.made.at(-1)!;
  }
}

describe('SessionTimeout', () => {
  let timeout: SessionTimeout;
  let shared: SharedService;
  let reports: Activity[];
  let countdowns: FakeCountdowns;
  const common = { dismissPopover: vi.fn() };
  const checkBuildHashAndNotify = vi.fn(async () => undefined);
  const forceLogout = vi.fn();

  // The async variant also lets promises settle between timers. The countdown is loaded, created
  // and presented through several of them.
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
  const openCountdowns = () => countdowns.made.filter(({ isOpen }) => isOpen);
  const expired = () => forceLogout.mock.calls.map(([reason]) => reason);
  const signIn = (config: Record<string, string> = {}, more: Partial<UserData> = {}) => {
    shared.userData.set({
      username: 'ann@clinic.test',
      authenticationToken: 'T1',
      config,
      ...more,
    } as UserData);
    // Comes after the user is set, as the limits are part of that user's `config`.
    timeout.setSessionTimeoutTime();
  };

  beforeEach(() => {
    // On a whole second: the time away is rounded.
    vi.useFakeTimers({ now: new Date('2026-03-02T09:00:00Z') });
    vi.clearAllMocks();
    reports = [];
    const ended = new Subject<void>();
    // Takes the user away and then announces the end, so that listeners to `ended` already find
    // nobody signed in.
    forceLogout.mockImplementation(() => {
      shared.userData.set(undefined);
      ended.next();
    });
    TestBed.configureTestingModule({
      providers: [
        FakeCountdowns,
        { provide: SESSION_COUNTDOWN, useValue: async () => FakeCountdowns },
        { provide: CommonService, useValue: common },
        { provide: LogoutService, useValue: { forceLogout, ended } },
        { provide: UpdatePrompt, useValue: { checkBuildHashAndNotify } },
        {
          provide: ActivityService,
          useValue: { trackActivity: (report: Activity) => reports.push(report) },
        },
        {
          provide: SessionService,
          useFactory: () => ({ min: { set: vi.fn() }, sec: { set: vi.fn() } }),
        },
      ],
    });
    shared = TestBed.inject(SharedService);
    countdowns = TestBed.inject(FakeCountdowns);
    timeout = TestBed.inject(SessionTimeout);
    timeout.setSessionTimeout();
  });
  afterEach(() => {
    // Stops the count while the fake timers are still in place.
    timeout.resetSessionTimeout(false);
    vi.useRealTimers();
  });

  // The limit is given in minutes and the warning in seconds, and the question comes at their
  // difference: 15 minutes are 900 s, less 60 gives 840. Without settings it is 600 less 30, so
  // 570, and a limit of `abc` leads to the same.
  it.each([
    [{}, 570, 30],
    [{ session_timeout: '15', session_timeout_warning: '60' }, 840, 60],
    [{ session_timeout: 'abc', session_timeout_warning: '' }, 570, 30],
  ])(
    'with the settings %j it asks after %i s and ends the session %i s later',
    async (config, quiet, warning) => {
      signIn(config as Record<string, string>);
      await pass(quiet - 1);
      expect(openCountdowns()).toHaveLength(0);
      await pass(1);
      expect(openCountdowns()).toHaveLength(1);
      // The minutes part of the time left as the question opens: 0 for 30 s, 1 for 60 s.
      expect(TestBed.inject(SessionService).min.set).toHaveBeenLastCalledWith(
        Math.floor(warning / 60),
      );

      await pass(warning - 1);
      expect(forceLogout).not.toHaveBeenCalled();
      await pass(1);
      expect(forceLogout).toHaveBeenCalledOnce();
      expect(expired()).toEqual(['MESSAGES.SESSION_EXPIRED']);
      expect(openCountdowns()).toHaveLength(0);
    },
  );

  it.each([
    { answer: true, signsOut: false, report: ActivityNames.sessionRestored },
    { answer: false, signsOut: true, report: ActivityNames.sessionTimeout },
  ])('follows the answer $answer', async ({ answer, signsOut, report }) => {
    signIn();
    await pass(580);
    document.dispatchEvent(new Event('pointermove'));
    openCountdowns()[0].answer(answer);
    // A yes at 580 s starts a whole new quiet time. The next question is due at 580 + 570 = 1150
    // s, so there is none after 569 s and one a second later.
    await pass(569);
    expect(forceLogout).toHaveBeenCalledTimes(signsOut ? 1 : 0);
    expect(reports.map(({ name }) => name)).toEqual([report]);
    await pass(1);
    expect(openCountdowns()).toHaveLength(signsOut ? 0 : 1);
  });

  it('asks again when something else closed the question', async () => {
    signIn();
    await pass(575);
    // No answer is neither a yes nor a no: the time goes on running, and a second question has to
    // replace the first.
    openCountdowns()[0].answer();
    await pass(2);
    expect(openCountdowns()).toHaveLength(1);
    expect(countdowns.made).toHaveLength(2);
  });

  it('neither asks nor ends a session that a link opened', async () => {
    signIn({}, { appLessSession: true });
    // Far beyond the 600 s at which an ordinary session would have ended.
    await pass(10_000);
    expect(countdowns.made).toHaveLength(0);
    expect(forceLogout).not.toHaveBeenCalled();
  });

  it('takes the question back when the user goes on in another tab', async () => {
    signIn({}, { userId: 34 });
    await pass(575);
    expect(openCountdowns()).toHaveLength(1);
    // Writes the note as another tab of the same user would. The timer here has to read it from
    // the store, as this tab sees no event of its own.
    TestBed.inject(SessionTabs).recordActivity(Math.floor(Date.now() / 1000));
    await pass(1);
    expect(openCountdowns()).toHaveLength(0);
    await pass(568);
    expect(openCountdowns()).toHaveLength(0);
    // Counted from the other tab's activity at 575 s, the question is due at 1145 s: 1 + 568 + 1
    // seconds later.
    await pass(1);
    expect(openCountdowns()).toHaveLength(1);
  });

  it('notes whose session it is, though the last user was here in the same second', () => {
    signIn({}, { userId: 34 });
    // No time passes between the two sign-ins. If the note were skipped because its second is
    // unchanged, it would still name user 34.
    signIn({}, { userId: 35 });
    expect(TestBed.inject(SessionTabs).areAnothers()).toBe(false);
  });

  it('lets the other tabs know that a call is no idleness', async () => {
    signIn({}, { userId: 34 });
    // Stops the idle count as a call does. The tab must still go on noting activity, or the user's
    // other tabs would end the session in the middle of the call.
    timeout.resetSessionTimeout(false);
    await pass(3600);
    const quiet = Date.now() / 1000 - TestBed.inject(SessionTabs).lastActivity();
    expect(quiet).toBeLessThan(60);
  });

  describe('back in front', () => {
    /** The phone stops the page's timers while the app is behind. */
    const comeBackAfter = async (seconds: number) => {
      timeout.pause();
      // Moves the clock without firing a timer, so only `resume` can find out how long the app was
      // away.
      vi.setSystemTime(Date.now() + seconds * 1000);
      timeout.resume();
    };

    // Time away counts as idle: after 500 s, 70 remain until the question at 570 and 30 more until
    // the end at 600. After 590 s the question is overdue and must be there at once.
    it.each([
      [500, 70, 30],
      [590, 0, 9],
    ])(
      'after %i s it asks after %i s and ends the session %i s later',
      async (away, quiet, warning) => {
        signIn();
        await comeBackAfter(away);
        await pass(Math.max(quiet - 1, 0));
        expect(openCountdowns()).toHaveLength(quiet ? 0 : 1);
        // `Math.min(quiet, 1)` makes up for the second held back above. In the first row that is
        // 69 + 1 + 29, which stops one second short of the end.
        await pass(Math.min(quiet, 1) + warning - 1);
        expect(openCountdowns()).toHaveLength(1);
        expect(forceLogout).not.toHaveBeenCalled();
        await pass(1);
        expect(forceLogout).toHaveBeenCalledOnce();
      },
    );

    it('counts what the user does from then on', async () => {
      signIn();
      await comeBackAfter(500);
      await pass(60);
      // At 560 s, so the next question moves to 1130 s. What was idle before the return no longer
      // counts.
      document.dispatchEvent(new Event('keydown'));
      await pass(569);
      expect(openCountdowns()).toHaveLength(0);
      await pass(1);
      expect(openCountdowns()).toHaveLength(1);
    });

    it('still wants an answer to a question that was open', async () => {
      signIn();
      await pass(575);
      await comeBackAfter(5);
      // Once the question is open, a movement doesn't answer it. The session still ends at 575 + 5
      // + 20 = 600 s.
      document.dispatchEvent(new Event('pointermove'));
      await pass(20);
      expect(forceLogout).toHaveBeenCalledOnce();
    });

    it('ends a session whose time ran out, and says so once', async () => {
      signIn();
      await comeBackAfter(600);
      // The further minute would reveal a timer that was left running and ended the session a
      // second time.
      await pass(60);
      expect(forceLogout).toHaveBeenCalledOnce();
      expect(expired()).toEqual(['MESSAGES.SESSION_EXPIRED']);
    });

    it('counts typing as activity, not only taps', async () => {
      signIn();
      await pass(500);
      // Typed at 500 s. On the return at 800 s only 300 have been idle, though the session is
      // older than its limit.
      document.dispatchEvent(new Event('keydown'));
      await comeBackAfter(300);
      expect(forceLogout).not.toHaveBeenCalled();
    });

    it('leaves a session alone while its user is in a call', async () => {
      signIn();
      // The count is stopped before the call, and the return to the front must not start it again
      // or measure the 6000 s away against the limit.
      timeout.resetSessionTimeout(false);
      shared.videoCall.set(true);
      await comeBackAfter(6000);
      expect(forceLogout).not.toHaveBeenCalled();
    });
  });

  describe('over a form in the in-app browser', () => {
    let scripts: string[];

    beforeEach(async () => {
      scripts = [];
      shared.browser.set({
        // Records the scripts instead of running them, so their order can be checked.
        executeScript: async (code: string) => scripts.push(code),
      } as unknown as InAppBrowserPage);
      TestBed.inject(InAppForm).inAppBrowserData.set({
        isReadOnly: false,
        triggerSaveAsDraft: 'save',
        setSaveAsDraftOnSessionTimeOut: 'mark',
        addonScript: ({ message, from }) => `${from}: ${message}`,
      });
      // With a warning of 2 s the countdown begins at 598 s. After 599 s each test starts in the
      // middle of it, one second before the end.
      signIn({ session_timeout_warning: '2' });
      await pass(599);
    });

    it('counts down in the page and then saves the form as a draft', async () => {
      // A popover of the app would lie behind the in-app browser, so the page itself has to show
      // the countdown.
      expect(countdowns.made).toHaveLength(0);
      await pass(1);
      // One message for each second of the warning, then the form is marked before it is saved,
      // and last the user is told why.
      expect(scripts).toEqual([
        'session: MESSAGES.SESSION_EXPIRE',
        'session: MESSAGES.SESSION_EXPIRE',
        'mark',
        'save',
        'message: MESSAGES.SAVE_AS_DRAFT_SESSION_TIMEOUT',
      ]);
      expect(timeout.sessionTimedOutInInappBrowser()).toBe(true);
      // Signing out now would cut off the save, so the session outlives its limit until the draft
      // is reported as done.
      expect(forceLogout).not.toHaveBeenCalled();

      // A further attempt, which is reported with its number. The time-out itself made the first.
      timeout.executeSaveAsDraft(2);
      expect(reports.map(({ des }) => typeof des === 'object' && des.data['retry'])).toEqual([
        '(1)',
        '(2)',
      ]);
      timeout.closeInAppOnSessionTimeout(true);
      expect(forceLogout).toHaveBeenCalledOnce();
      expect(expired()).toEqual(['MESSAGES.SAVE_AS_DRAFT_SESSION_TIMEOUT_SUCCESS']);
    });

    it("leaves the next user's forms alone when the session ends before the draft is saved", async () => {
      await pass(1);
      // Ends the session while the draft is still pending. If the flag stayed, the next user's
      // form would be taken for one that has timed out.
      shared.forgetSession();
      expect(timeout.sessionTimedOutInInappBrowser()).toBe(false);
    });

    it('ends the session at once where nobody fills it in', async () => {
      // A form that is only read has no draft to wait for.
      TestBed.inject(InAppForm).inAppBrowserData.update((form) => ({ ...form!, isReadOnly: true }));
      await pass(1);
      expect(scripts).not.toContain('save');
      expect(expired()).toEqual(['MESSAGES.SESSION_EXPIRED']);
    });

    it('saves it when the app is in front again, whose page runs no scripts before', async () => {
      timeout.pause();
      // The limit passes while the app is behind. The save is put off, not dropped.
      await pass(1);
      expect(scripts).not.toContain('save');
      timeout.resume();
      // The second return must not save again while the first save is still under way.
      timeout.resume();
      expect(scripts.filter((script) => script === 'save')).toHaveLength(1);
      expect(forceLogout).not.toHaveBeenCalled();
    });

    it('keeps a tapped notification waiting until the draft is saved', async () => {
      timeout.pause();
      await pass(60);
      const isOver = vi.fn();
      // Not awaited, since the promise stays open until the draft is saved, and the test itself
      // has to report that further down.
      void timeout.endIfExpired().then(isOver);
      await pass(1);
      // The app has not been resumed here: asking whether the session has expired is enough to
      // start the save that was put off.
      expect(scripts).toContain('save');
      expect(isOver).not.toHaveBeenCalled();
      timeout.closeInAppOnSessionTimeout(true);
      await pass(1);
      expect(isOver).toHaveBeenCalled();
    });
  });
});
