/*
 * Runs Questions through the real OverlayKit and its queue; the kit's alert controller alone is
 * replaced with one that makes plain divs. setUp configures the test bed and returns the service
 * with helpers that read and work the divs standing in the document. A test asks without awaiting,
 * waits until the expected messages are open, presses or closes the last one, and then awaits the
 * answers. Awaiting an answer first would hang, since ask resolves only after its alert is over.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { AlertController } from '@ionic/angular/alert-controller';
import { AngularDelegate } from '@ionic/angular/common';
import { BusyOverlay } from '../state/busy-overlay';
import { CommonService } from './common-service';
import { Questions } from './questions';

// The first of them would else wait for the code, which takes its time on a busy machine.
beforeAll(() => import('./overlay-kit'));

/**
 * Gives the catch-all route something to show, so that the navigation to "/home" below succeeds.
 */
@Component({ template: '' })
class AnyPage {}

interface Button {
  text: string;
  cssClass: string;
  handler: () => void;
}

interface FakeAlert extends HTMLElement {
  message: string;
  buttons: Button[];
  dismiss(): Promise<boolean>;
}

/** The kit's alert, without its looks: it stands in the document while it is open. */
async function createAlert(options: { message: { value: string }; buttons: Button[] }) {
  const alert = document.createElement('div');
  // A div takes the focus from a script only with a tabindex. Without it the call in present would
  // do nothing, and the test about the cursor would pass for no reason.
  alert.tabIndex = -1;
  let close: (closed: boolean) => void;
  // The executor runs at once, so `close` is set before anybody can call dismiss.
  const closed = new Promise((resolve) => (close = resolve));
  // The kit hands over an IonicSafeString with the text wrapped in a box of markup. Parsing it
  // leaves the bare text, so tests can compare with "Leave?".
  return Object.assign(alert, {
    message: new DOMParser().parseFromString(options.message.value, 'text/html').body.textContent,
    buttons: options.buttons,
    present: async () => {
      document.body.append(alert);
      alert.focus();
    },
    dismiss: async () => {
      alert.remove();
      close(true);
      return true;
    },
    // One promise serves both moments, so here an alert that begins to close has also closed. A
    // second dismiss changes nothing, as a promise settles once.
    onWillDismiss: () => closed,
    onDidDismiss: () => closed,
  });
}

function setUp() {
  // Each test has its own list, so an alert that an earlier test left in the document isn't
  // counted.
  const shown: FakeAlert[] = [];
  const create = async (options: Parameters<typeof createAlert>[0]) => {
    const alert = await createAlert(options);
    shown.push(alert);
    return alert;
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: AnyPage }]),
      { provide: AlertController, useValue: { create } },
      { provide: AngularDelegate, useValue: {} },
    ],
  });
  // In the order of creation, so the last is the newest.
  const open = () => shown.filter(({ isConnected }) => isConnected);
  return {
    questions: TestBed.inject(Questions),
    // Compares the whole list, order included, and tries again until it fits. Without arguments it
    // passes at once if nothing is open, so a test that expects nothing to come must wait for
    // `settled` first.
    expectOpen: (...messages: string[]) =>
      vi.waitFor(() => expect(open().map(({ message }) => message)).toEqual(messages)),
    // Handler first, then closing, as at a real tap: the handler stores the answer that ask
    // returns when the alert is over. Throws if nothing is open.
    press: (text: string) => {
      const [last] = open().slice(-1);
      last.buttons.find((button) => button.text === text)?.handler();
      return last.dismiss();
    },
    // No handler runs, so ask returns what it started with: false for a deed, undefined for a
    // choice.
    closeTop: () => open().at(-1)?.dismiss(),
  };
}

/**
 * Real time in which an unwanted alert could show up. That something does not happen can't be
 * waited for in another way.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 50));

it('asks one after the other, and closed without an answer is a no', async () => {
  const { questions, expectOpen, press, closeTop } = setUp();
  const leaving = questions.ask({ message: 'Leave?', deed: 'Leave' });
  const inviting = questions.ask({ message: 'Invite Maria?', deed: 'Invite' });
  const choices = [{ text: 'All', answer: 'all' }];
  // These have no refusal, so "All" is their only button and closing is the one way to choose
  // nothing.
  const scopes = ['Which visits?', 'Which files?'].map((message) =>
    questions.ask({ message, choices }),
  );
  await expectOpen('Leave?');
  await press('Leave');
  await expectOpen('Invite Maria?');
  await closeTop();
  await expectOpen('Which visits?');
  await press('All');
  await expectOpen('Which files?');
  await closeTop();
  expect(await Promise.all([leaving, inviting, ...scopes])).toEqual([
    true,
    false,
    'all',
    undefined,
  ]);
});

it('does not ask once more at a second tap', async () => {
  const { questions, expectOpen, press } = setUp();
  const question = { message: 'Delete it?', deed: 'Delete' };
  // Both are asked before either opens. The second gets its no without an alert of its own, while
  // the same question asked after the first has closed opens again.
  const taps = [questions.ask(question), questions.ask(question)];
  await expectOpen('Delete it?');
  await press('Delete');
  expect(await Promise.all(taps)).toEqual([true, false]);
  void questions.ask(question);
  await expectOpen('Delete it?');
});

it.each([
  ['came before the first question', () => undefined],
  [
    'were followed by an Escape that closed a message',
    async (field: HTMLElement) => {
      TestBed.inject(CommonService).showMessage('You are back online');
      // One that is fading out counts as gone already.
      const message = () => document.querySelector('app-common-message:not(.closing)');
      await vi.waitFor(() => expect(message()).toBeTruthy());
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
      await vi.waitFor(() => expect(message()).toBeNull());
    },
  ],
])('leaves the cursor in its field, also if the keys %s', async (_case, goOn) => {
  // Has to come before the typing: injecting Questions builds OverlayLoader, which starts Typing,
  // and that counts only the keys it hears.
  const { questions, expectOpen, press } = setUp();
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  field.dispatchEvent(new InputEvent('input', { inputType: 'insertText', bubbles: true }));
  await goOn(field);
  void questions.ask({ message: 'Refresh?', deed: 'Refresh' });
  await expectOpen('Refresh?');
  // The fake alert calls focus on itself in present, so the field keeps the cursor only if the kit
  // sees to it.
  expect(document.activeElement).toBe(field);
  field.remove();
  await press('Refresh');
});

it('asks nothing while the app is busy', async () => {
  const { questions, expectOpen } = setUp();
  // Returns the function that ends the busy time. The question waits until then and is not lost.
  const end = TestBed.inject(BusyOverlay).begin();
  void questions.ask({ message: 'Leave?', deed: 'Leave' });
  await settled();
  await expectOpen();
  end();
  await expectOpen('Leave?');
});

it('lets only a ringing call open above another question, and takes it away again', async () => {
  const { questions, expectOpen, press } = setUp();
  const leaving = questions.ask({ message: 'Leave?', deed: 'Leave' });
  await expectOpen('Leave?');
  const ring = { message: 'Joan calls', deed: 'Accept', id: 'ring', isUrgent: true };
  const accepted = questions.ask(ring);
  await expectOpen('Leave?', 'Joan calls');
  questions.withdraw('ring');
  // Asked right after the withdrawal, without a pause. Both wait for the same loaded kit and go on
  // in the order of the calls, so the withdrawal meets the first ring and not this one.
  const acceptedAgain = questions.ask(ring);
  expect(await accepted).toBe(false);
  await expectOpen('Leave?', 'Joan calls');
  questions.withdraw('ring');
  expect(await acceptedAgain).toBe(false);
  await expectOpen('Leave?');
  await press('Leave');
  expect(await leaving).toBe(true);
});

it.each([
  ['its page is left', () => TestBed.inject(Router).navigateByUrl('/home')],
  ['the session ends', async () => TestBed.inject(CommonService).closeEverything()],
])('does not ask any more once %s', async (_what, end) => {
  const { questions, expectOpen, press } = setUp();
  void questions.ask({ message: 'Leave?', deed: 'Leave' });
  const inviting = questions.ask({ message: 'Invite Maria?', deed: 'Invite' });
  await expectOpen('Leave?');
  await end();
  expect(await inviting).toBe(false);
  // The first question must still be open here, as press throws otherwise. Its closing is the
  // moment at which a waiting one would get its turn, so only now can the test show that the
  // second never opens.
  await press('Leave');
  await settled();
  await expectOpen();
});
