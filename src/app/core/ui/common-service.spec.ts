/*
 * Drives CommonService against a fake overlay kit and checks which toasts and messages are on
 * screen, in what order, and when they close by themselves. Only OverlayKit is replaced in the
 * injector. What the service asks the kit to show lands in `shown` in order of creation, `open`
 * gives the texts of those presented and not yet dismissed, and a test moves on by dismissing an
 * entry itself. The kit answers through promises, so the tests wait with `vi.waitFor` instead of
 * looking at once.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { CommonService } from './common-service';
import { OverlayKit } from './overlay-kit';

/** An overlay that stays until the test, or the service, dismisses it. */
class FakeOverlay {
  readonly closed: Promise<void>;
  isOpen = false;
  private close!: () => void;

  constructor(readonly options: Record<string, unknown>) {
    // The promise runs its callback at once, so `close` is set before anybody can call `dismiss`.
    this.closed = new Promise((resolve) => (this.close = resolve));
  }

  async present() {
    this.isOpen = true;
  }

  async dismiss() {
    // Set before the promise resolves: whoever waited for `closed` finds the overlay gone from
    // `open()`.
    this.isOpen = false;
    this.close();
    return true;
  }

  onWillDismiss = () => this.closed;
  onDidDismiss = () => this.closed;
}

function setUp() {
  const shown: FakeOverlay[] = [];
  // Creates without presenting, so a toast counts as open only once `present` was called on it.
  const add = async (options: object) => {
    const overlay = new FakeOverlay({ ...options });
    shown.push(overlay);
    return overlay;
  };
  const messages = {
    // Settles only when the message is dismissed. It is never presented, so tests find messages in
    // `shown`, not in `open()`.
    show: async (message: object) => (await add(message)).closed,
    close: vi.fn(),
    closeAll: vi.fn(),
  };
  const alerts = {
    showAlert: async (options: object) => {
      const alert = await add(options);
      await alert.present();
      await alert.closed;
    },
    dropQuestions: vi.fn(),
  };
  const kit = { ...alerts, toast: add, messages };
  TestBed.configureTestingModule({ providers: [{ provide: OverlayKit, useValue: kit }] });
  const open = () => shown.filter(({ isOpen }) => isOpen).map(({ options }) => options['message']);
  return { common: TestBed.inject(CommonService), shown, open };
}

const toasts = (...messages: string[]) => messages.map((message) => ({ message }));

it('shows toasts one after the other, in order', async () => {
  const { common, shown, open } = setUp();
  toasts('first', 'second', 'third').forEach((toast) => common.showToast(toast));
  for (const message of ['first', 'second', 'third']) {
    await vi.waitFor(() => expect(open()).toEqual([message]));
    // `at(-1)` is the toast on screen only while waiting toasts aren't created before their turn.
    // Created up front, the third would be dismissed here and 'first' would stay.
    await shown.at(-1)!.dismiss();
  }
  expect(shown).toHaveLength(3);
});

it('shows a warning although the toast about a filter stays, once', async () => {
  const { common, open } = setUp();
  common.notifySearchFilterApplied(true);
  // The second call must add nothing: the list below has the filter text once.
  common.notifySearchFilterApplied(true);
  common.showToast({ message: 'warning', color: 'warning' });
  await vi.waitFor(() => expect(open()).toEqual([expect.stringContaining('FILTER'), 'warning']));
});

it('forgets the toast about a filter that was taken off while the toast waited', async () => {
  const { common, shown, open } = setUp();
  common.showToast({ message: 'saved' });
  common.notifySearchFilterApplied(true);
  common.notifySearchFilterApplied(false);
  common.showToast({ message: 'sent' });
  await vi.waitFor(() => expect(open()).toEqual(['saved']));
  await shown[0].dismiss();
  await vi.waitFor(() => expect(open()).toEqual(['sent']));
});

it('shows the toast about a filter on its own page only', async () => {
  const { common, shown, open } = setUp();
  common.showToast({ message: 'saved' });
  await vi.waitFor(() => expect(open()).toEqual(['saved']));
  common.notifySearchFilterApplied(true);
  await TestBed.inject(Router).navigateByUrl('/');
  common.notifySearchFilterApplied(true);
  await shown[0].dismiss();
  await vi.waitFor(() => expect(open()).toEqual([expect.stringContaining('FILTER')]));
  // 'saved' and one filter toast. The one asked for before the navigation was never created.
  expect(shown).toHaveLength(2);
});

it('drops the toasts that wait when everything is closed, and shows later ones', async () => {
  const { common, shown, open } = setUp();
  toasts('Sent to Maria', 'Sent to Joan').forEach((toast) => common.showToast(toast));
  await vi.waitFor(() => expect(open()).toEqual(['Sent to Maria']));
  common.closeEverything();
  // `closeEverything` looks for open overlays in the document, where the fake has no element, so
  // the test dismisses it by hand.
  await shown[0].dismiss();
  common.showToast({ message: 'Signed out' });
  await vi.waitFor(() => expect(open()).toEqual(['Signed out']));
  expect(shown).toHaveLength(2);
});

it('counts a message as on screen until the last one closes', async () => {
  const { common, shown } = setUp();
  common.showMessage('first', { id: 'offline' });
  common.showMessage('second');
  // True at once, before the kit has created anything.
  expect(common.isMessageOpen('offline')).toBe(true);
  await vi.waitFor(() => expect(shown).toHaveLength(2));
  await shown[0].dismiss();
  await vi.waitFor(() => expect(common.showToastMessageCount).toBe(1));
  expect(common.isMessageOpen('offline')).toBe(false);
  await shown[1].dismiss();
  await vi.waitFor(() => expect(common.showToastMessageCount).toBe(0));
});

// The last column is undefined where the message stays. The long text has 30 times 9, so 270
// characters, which gives 1000 + 18900 = 19900 ms. In the last row 3000 ms is less than the
// reading time, so 5000 wins.
it.each([
  ['SUCCESS_MESSAGES.SAVED', {}, 5000],
  ['MESSAGES.ARCHIVED_SUCCESS', {}, 5000],
  ['ERROR_MESSAGES.NOT_SAVED', {}, undefined],
  ['The server refused, with SUCCESS', {}, undefined],
  ['A letter '.repeat(30), { isFailure: false }, 1000 + 270 * 70],
  ['ERROR_MESSAGES.SIGNED_OUT', { autoDismissTimeOut: 3000 }, 5000],
])('closes "%s" with %o after %s ms', async (text, options, closesAfterMs) => {
  const { common, shown } = setUp();
  common.showMessage(text, options);
  await vi.waitFor(() => expect(shown[0]?.options).toMatchObject({ closesAfterMs }));
});
