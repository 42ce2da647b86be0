/*
 * Drives the captcha service against a hand-made widget library, with no network. A test asks for
 * widgets first and then fires the load or error event on the script tag that the request put into
 * the page; this order matters, because until then there is no tag to fire on. The document is
 * shared between the tests, so its containers and script tags are set up anew before each one.
 */
import { DestroyRef, EnvironmentInjector, createEnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { environment } from '../../../environments/environment';
import { CaptchaService } from './captcha-service';

const scripts = () =>
  [...document.scripts].filter(({ src }) => src === environment.captchaScriptUrl);
const callback = vi.fn();

let captcha: CaptchaService;
beforeEach(() => {
  document.body.innerHTML = '<div id="one"></div><div id="two"></div>';
  scripts().forEach((script) => script.remove());
  captcha = TestBed.inject(CaptchaService);
});
afterEach(() => vi.unstubAllGlobals());

/**
 * Plays the script's arrival: puts a full library in the global's place, then fires `load` on the
 * waiting tag. Ids count up from 0 in the order of rendering.
 */
function arrive() {
  let widgets = 0;
  const library = {
    ready: (isReady: () => void) => setTimeout(isReady),
    render: vi.fn((container: HTMLElement, _options: { callback(token: string): void }) => {
      // A second widget in the same container is refused, which lets a test see that the service
      // passes the library's own error on.
      if (container.textContent) throw new Error('Already rendered');
      container.textContent = 'captcha';
      return widgets++;
    }),
    reset: vi.fn(),
  };
  vi.stubGlobal('grecaptcha', library);
  scripts()[0].dispatchEvent(new Event('load'));
  return library;
}

it('brings the script into the page once for all widgets that wait for it', async () => {
  vi.stubGlobal('grecaptcha', { ready: vi.fn() }); // all there is at first
  // `reset` is still missing at this point, so the call has to pass without an error.
  captcha.resetCaptcha(0);
  const widgets = Promise.all(
    ['one', 'two'].map((containerId) => captcha.renderCaptcha({ containerId, callback })),
  );
  expect(scripts()).toHaveLength(1);
  arrive();
  expect(await widgets).toEqual([0, 1]);
  await expect(captcha.renderCaptcha({ containerId: 'three', callback })).rejects.toThrow(
    "Container with id 'three' not found",
  );
  await expect(captcha.renderCaptcha({ containerId: 'one', callback })).rejects.toThrow(
    'Already rendered',
  );
});

it('tries again after a script that did not come', async () => {
  const first = captcha.renderCaptcha({ containerId: 'one', callback });
  const second = captcha.renderCaptcha({ containerId: 'two', callback });
  // Both requests wait on one shared promise, so a single event rejects the two of them.
  scripts()[0].dispatchEvent(new Event('error'));
  await expect(first).rejects.toThrow('Failed to load reCAPTCHA script');
  await expect(second).rejects.toThrow('Failed to load reCAPTCHA script');

  const retried = captcha.renderCaptcha({ containerId: 'one', callback });
  // One tag, not two: the failed one must be gone once the retry has added its own.
  expect(scripts()).toHaveLength(1);
  arrive();
  expect(await retried).toBe(0);
});

it('cuts a widget off from a page that has ended', async () => {
  const page = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  const passed = vi.fn();
  const owner = page.get(DestroyRef);
  const widget = captcha.renderCaptcha({ containerId: 'one', callback: passed, owner });
  const { render } = arrive();
  await widget;
  // These are the options the library holds on to; calling them by hand plays a user who passes
  // the check.
  const [container, options] = render.mock.calls[0];
  options.callback('in time');

  page.destroy();
  // Destroying the page made the service drop the caller's options, so this token reaches nobody.
  options.callback('late');
  expect(passed.mock.calls).toEqual([['in time']]);
  expect(container.parentNode).toBeNull();
});
