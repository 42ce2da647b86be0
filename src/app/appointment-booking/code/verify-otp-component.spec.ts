import { TestBed } from '@angular/core/testing';
import { Observable, of, throwError } from 'rxjs';
import { CaptchaService } from '../../core/captcha/captcha-service';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { ApiService } from '../api-service';
import { VerifyOtpComponent } from './verify-otp-component';

async function setUp({ isAvailable = true, resent = of({}) as Observable<object> }) {
  const renderCaptcha = vi.fn(() => Promise.resolve(1));
  const showMessage = vi.fn();
  const preloadOverlays = () => Promise.resolve();
  const dismissPopover = vi.fn();
  const key = (text: string) => text;
  const fakes: [unknown, unknown][] = [
    [ApiService, { resendOTP: () => resent }],
    [CaptchaService, { isAvailable, renderCaptcha, resetCaptcha: vi.fn() }],
    [CommonService, { preloadOverlays, showMessage, dismissPopover, getTranslateData: key }],
    [TextService, { translate: key }],
  ];
  TestBed.configureTestingModule({
    providers: fakes.map(([provide, useValue]) => ({ provide, useValue })),
  });
  const fixture = TestBed.createComponent(VerifyOtpComponent);
  fixture.componentRef.setInput('showOtpTimer', true);
  const step = fixture.nativeElement as HTMLElement;
  const pass = async (ms = 100) => {
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
  };
  await pass();
  return { pass, renderCaptcha, showMessage, step };
}

describe('the code step', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it.each([
    ['refused', of({ status: 'FAILED' }), 'ERROR_MESSAGES.SOMETHING_WENT_WRONG'],
    ['failed', throwError(() => 'Too many codes.'), 'Too many codes.'],
  ])('calls the code neither sent nor wrong after a %s resend', async (_what, resent, message) => {
    const { pass, showMessage, step } = await setUp({ resent });
    await pass(180_000);
    step.querySelector<HTMLElement>('p > button')!.click();
    await pass();

    expect(showMessage.mock.calls.map(([text]) => text)).toEqual([message]);
    const lines = [...step.querySelectorAll('p:not(.gone)')].map((line) => line.textContent.trim());
    expect(lines).toEqual(['LABELS.OTP_EXPIRED']);
  });

  it('does not go on without the settings of the captcha', async () => {
    const { pass, renderCaptcha, step } = await setUp({ isAvailable: false });
    for (const box of step.querySelectorAll('input')) {
      box.value = '1';
      box.dispatchEvent(new Event('input', { bubbles: true }));
    }
    await pass();

    expect(step.textContent).toContain('ERROR_MESSAGES.CAPTCHA_LOAD_ERROR');
    expect(step.textContent).toContain('MESSAGES.CAPTCHA_REQUIRED_TO_VERIFY');
    expect(step.querySelector<HTMLButtonElement>('[type=submit]')!.disabled).toBe(true);
    expect(renderCaptcha).not.toHaveBeenCalled();
  });
});
