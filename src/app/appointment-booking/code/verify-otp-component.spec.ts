/*
 * Plays a visitor at the code step against fake services, and checks the messages, the boxes and
 * where the step leads. setUp builds the component and returns its spies together with a few
 * gestures, such as typing the code or asking for another. A test makes its gestures, lets time
 * pass so that timers, promises and rendering catch up, and then looks at the result. Where the
 * order of replies matters, a Subject takes the place of a reply and the test decides when it
 * arrives.
 */
import { TestBed } from '@angular/core/testing';
import { Observable, Subject, of, throwError } from 'rxjs';
import { CaptchaOptions, CaptchaService } from '../../core/captcha/captcha-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { ApiService } from '../api-service';
import { VerifyOtpComponent } from './verify-otp-component';

interface Setting {
  isAvailable?: boolean;
  patientUuid?: string;
  resent?: Observable<object>;
  verified?: Observable<object>;
}

/**
 * Left to its defaults, the captcha has its settings, a resend is answered without a status, and
 * the check of a code fails with "Refused.". A test names just what it needs to be different.
 */
async function setUp({
  isAvailable = true,
  patientUuid,
  resent = of({}),
  verified = throwError(() => 'Refused.'),
}: Setting) {
  // The callback runs at once, so the step has its captcha answer as soon as the widget is drawn.
  // Without that answer the submit button would stay disabled and sendCode would do nothing.
  const renderCaptcha = vi.fn(({ callback }: CaptchaOptions) => {
    callback('passed');
    return Promise.resolve(1);
  });
  const redirectPage = vi.fn();
  const resendOTP = vi.fn(() => resent);
  const showMessage = vi.fn();
  const preloadOverlays = () => Promise.resolve();
  // Translating gives back the key itself, so the tests compare keys and don't depend on the
  // wording of a language.
  const key = (text: string) => text;
  const fakes: [unknown, unknown][] = [
    [ApiService, { resendOTP, verifyOTP: () => verified }],
    [CaptchaService, { isAvailable, renderCaptcha, resetCaptcha: vi.fn() }],
    [CommonService, { preloadOverlays, showMessage, redirectPage }],
    [TextService, { translate: key }],
  ];
  TestBed.configureTestingModule({
    providers: fakes.map(([provide, useValue]) => ({ provide, useValue })),
  });
  // As the interceptor leaves them to the caller.
  const { untoldFailures } = TestBed.inject(SharedService);
  for (const text of ['Refused.', 'Too many codes.']) untoldFailures.set(text, text);
  const fixture = TestBed.createComponent(VerifyOtpComponent);
  fixture.componentRef.setInput('showOtpTimer', true);
  fixture.componentRef.setInput('patientUuid', patientUuid);
  const otpVerified = vi.fn();
  fixture.componentInstance.otpVerified.subscribe(otpVerified);
  const step = fixture.nativeElement as HTMLElement;
  // The async form of the timer call also lets waiting promises go on between timers. Change
  // detection comes last, so that the page shows what they left behind.
  const pass = async (ms = 100) => {
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
  };
  // Puts a 1 into each box, which makes the code 111111. The event bubbles, as a real one does, so
  // a listener further up hears it too.
  const typeCode = () => {
    for (const box of step.querySelectorAll('input')) {
      box.value = '1';
      box.dispatchEvent(new Event('input', { bubbles: true }));
    }
    return pass();
  };
  // Returns right after the click without letting time pass, so a test can still act while the
  // check is under way.
  const sendCode = async () => {
    await typeCode();
    step.querySelector<HTMLElement>('[type=submit]')!.click();
  };
  // 180,000 ms are the 180 seconds that a code stays valid, so the countdown has run out when the
  // button is clicked.
  const askForNewCode = async () => {
    await pass(180_000);
    step.querySelector<HTMLElement>('p > button')!.click();
  };
  // The captcha is drawn after the first render, so the step needs this moment before a test can
  // use it.
  await pass();
  return {
    askForNewCode,
    otpVerified,
    pass,
    redirectPage,
    renderCaptcha,
    resendOTP,
    sendCode,
    showMessage,
    step,
    typeCode,
  };
}

describe('the code step', () => {
  // With real timers, each request for a new code would take three minutes.
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  // Both ways in which a resend can go wrong: an answer without success, which gets the general
  // message, and an error, which keeps its own text.
  it.each([
    ['refused', of({ status: 'FAILED' }), 'ERROR_MESSAGES.SOMETHING_WENT_WRONG'],
    ['failed', throwError(() => 'Too many codes.'), 'Too many codes.'],
  ])('calls the code neither sent nor wrong after a %s resend', async (_what, resent, message) => {
    const { askForNewCode, pass, showMessage, step } = await setUp({ resent });
    await askForNewCode();
    await pass();

    expect(showMessage.mock.calls.map(([text]) => text)).toEqual([message]);
    // Paragraphs with the class "gone" are left out. The one line that remains says that the code
    // has expired, so neither the "sent" nor the "invalid" line is showing.
    const lines = [...step.querySelectorAll('p:not(.gone)')].map((line) => line.textContent.trim());
    expect(lines).toEqual(['LABELS.OTP_EXPIRED']);
  });

  // The patientUuid tells the two cases apart. With one, the step sits within the details and can
  // be tried again; without one, it has to lead back to them.
  it.each([
    ['stays', 'within the details', 'nora', []],
    ['leads to them', 'alone', undefined, [['/appointment-booking']]],
  ])('%s after a failed check %s', async (_what, _where, patientUuid, expected) => {
    const { pass, redirectPage, sendCode, showMessage } = await setUp({ patientUuid });
    await sendCode();
    await pass();

    expect(showMessage.mock.calls.map(([text]) => text)).toEqual(['Refused.']);
    expect(redirectPage.mock.calls).toEqual(expected);
  });

  // The old check ends when the new code is already typed. Neither ending may empty the boxes or
  // show a message about a code that no longer counts.
  it.each([
    ['refuses it', (verified: Subject<object>) => verified.next({ status: 'FAILED' })],
    ['is lost', (verified: Subject<object>) => verified.error('No answer.')],
  ])('leaves who has a new code alone when the check of the old one %s', async (_how, end) => {
    const verified = new Subject<object>();
    const { askForNewCode, pass, sendCode, showMessage, step, typeCode } = await setUp({
      resent: of({ status: 'SUCCESS' }),
      verified,
    });
    await sendCode();
    await askForNewCode();
    await typeCode();
    end(verified);
    await pass();

    expect([...step.querySelectorAll('input')].map((box) => box.value).join('')).toBe('111111');
    expect(showMessage.mock.calls.map(([text]) => text)).toEqual(['MESSAGES.OTP_RESEND_MESSAGE']);
  });

  // Success wins over a resend that is still under way: the later error must stay silent, and the
  // second tap must not ask for another code.
  it('goes on when the old code is right after all, whatever comes of the new one', async () => {
    const [resent, verified] = [new Subject<object>(), new Subject<object>()];
    const { askForNewCode, otpVerified, pass, resendOTP, sendCode, showMessage, step } =
      await setUp({ resent, verified });
    await sendCode();
    await askForNewCode();
    // The second of two quick taps.
    step.querySelector<HTMLElement>('p > button')!.click();
    await pass();
    verified.next({ status: 'SUCCESS' });
    await pass();
    resent.error('Too many codes.');
    await pass();

    expect(otpVerified).toHaveBeenCalledOnce();
    expect(resendOTP).toHaveBeenCalledOnce();
    expect(showMessage).not.toHaveBeenCalled();
  });

  // Drawing the captcha stops before it reaches the service when the settings are missing. A
  // complete code is then not enough, and the button stays disabled.
  it('does not go on without the settings of the captcha', async () => {
    const { renderCaptcha, step, typeCode } = await setUp({ isAvailable: false });
    await typeCode();

    expect(step.textContent).toContain('ERROR_MESSAGES.CAPTCHA_LOAD_ERROR');
    expect(step.textContent).toContain('MESSAGES.CAPTCHA_REQUIRED_TO_VERIFY');
    expect(step.querySelector<HTMLButtonElement>('[type=submit]')!.disabled).toBe(true);
    expect(renderCaptcha).not.toHaveBeenCalled();
  });
});
