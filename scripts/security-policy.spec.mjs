/*
 * Builds a policy of 13,810 characters, over three times the limit of 4096, and checks that
 * putting the split variables back into the text/html entry gives the same policy.
 */
import { expect, it } from 'vitest';
import { nginxSetting } from './security-policy.mjs';

it('gives nginx a policy of any length in texts that it takes', () => {
  const policy = `frame-src ${'https://a-server-with-a-long-name.clinic.test '.repeat(300)}`;
  const setting = nginxSetting(policy);
  const texts = [...setting.matchAll(/(\$security_policy_\d+) {\n {2}default "(.*)"/g)];
  expect(Math.max(...texts.map(([, , text]) => text.length))).toBeLessThan(4096);
  const [, sent] = /~\^text\/html "(.*)"/.exec(setting);
  expect(texts.reduce((all, [, name, text]) => all.replace(name, text), sent)).toBe(policy);
});
