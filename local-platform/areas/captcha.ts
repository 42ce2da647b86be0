/*
 * Serves a checkbox in place of the reCAPTCHA script and checks the answers it gives. Ticking the
 * box hands the app a random answer that begins with 'passed-', and the server code that needs the
 * check gives this answer to passesCaptcha. Accepted answers are kept in the world, so that
 * separate calls can't bring the same one twice.
 */
import type { Area } from '../area';
import { textOf } from '../server/incoming';
import { outsideScript } from '../server/outside-script';
import type { World } from '../world/world';

declare module '../world/world' {
  interface World {
    usedCaptchaAnswers: Set<string>;
  }
}

/** Whoever ticks the box has passed, for two minutes. */
const script = `(() => {
  const widgets = [];
  window.grecaptcha = {
    ready: (isReady) => queueMicrotask(isReady),
    render: (container, options) => {
      if (!options.sitekey) throw new Error('Missing required parameters: sitekey');
      if (container.hasChildNodes()) throw new Error('reCAPTCHA has already been rendered in this element');
      const label = document.createElement('label');
      label.style.cssText = 'display: flex; align-items: center; gap: 12px; box-sizing: border-box;' +
        'width: 304px; max-width: 100%; height: 78px; padding: 0 16px; border: 1px solid #c4cdd1;' +
        'border-radius: 4px; background: #fafafa; color: #16282e; font: 16px system-ui';
      const box = document.createElement('input');
      box.type = 'checkbox';
      box.style.cssText = 'width: 24px; height: 24px; margin: 0';
      label.append(box, "I'm not a robot");
      container.append(label);
      const widget = { box, expiry: 0 };
      box.onchange = () => {
        box.disabled = true;
        options.callback?.('passed-' + crypto.randomUUID());
        widget.expiry = setTimeout(() => {
          reset(widget);
          options['expired-callback']?.();
        }, 120000);
      };
      return widgets.push(widget) - 1;
    },
    reset: (id = 0) => reset(widgets[id]),
  };
  function reset(widget) {
    clearTimeout(widget.expiry);
    widget.box.checked = widget.box.disabled = false;
  }
})();
`;

/** Each answer of the widget counts once, whatever becomes of the call that brings it. */
export function passesCaptcha({ usedCaptchaAnswers: used }: World, answer: unknown): boolean {
  // 'passed-1' is accepted the first time and refused the second, while 'made up' is refused at
  // once.
  const text = textOf(answer);
  if (!text.startsWith('passed-') || used.has(text)) return false;
  // Refused answers are not noted, so the set holds accepted ones alone.
  used.add(text);
  return true;
}

/**
 * The seed has to run before the first check, as passesCaptcha relies on the set being there.
 */
export const captcha: Area = {
  seed: (world) => {
    world.usedCaptchaAnswers = new Set();
  },
  routes: [outsideScript('captcha', 'recaptcha/api.js', script)],
};
