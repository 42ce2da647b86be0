/*
 * Checks which store address is opened, and what is logged, for different devices, answers and
 * server messages. The services around AppUpgrade are small stubs, and window.open is replaced so
 * that no window appears.
 */
import { TestBed } from '@angular/core/testing';
import { ActivityService } from '../../core/activity/activity-service';
import { ServerConfigService } from '../../core/server-config/server-config-service';
import { PlatformInfo } from '../../core/device/platform-info';
import { Questions } from '../../core/ui/questions';
import { AppUpgrade } from './app-upgrade';

describe('AppUpgrade', () => {
  const messages = {
    contentMessage: 'Update?',
    upgradeUrl: 'https%3A//store.test/phone',
    upgradeUrlForIpad: 'https%3A//store.test/ipad',
  };

  // Plays one whole offer and returns what came of it: how often the user was asked, the first
  // address opened, and the log's mock. The device stub answers true to exactly one name.
  async function offer(appUpgradeMessages: object | undefined, accepts = true, device = 'iphone') {
    const trackActivity = vi.fn();
    const ask = vi.fn(async () => accepts);
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    // Spying on window.open again hands back the same spy with its old calls, so without clearing,
    // a second offer would report the address of the first.
    open.mockClear();
    TestBed.configureTestingModule({
      providers: [
        { provide: ActivityService, useValue: { trackActivity } },
        { provide: Questions, useValue: { ask } },
        { provide: PlatformInfo, useValue: { is: (name: string) => name === device } },
        { provide: ServerConfigService, useValue: { appConfig: () => ({ appUpgradeMessages }) } },
      ],
    });
    await TestBed.inject(AppUpgrade).appConfirmationModal();
    return { asked: ask.mock.calls.length, opened: open.mock.calls[0]?.[0], trackActivity };
  }

  it("opens the device's own store page", async () => {
    expect((await offer(messages)).opened).toBe('https://store.test/phone');
    // The test bed cannot be configured again once a service has been created from it, so it is
    // reset between the two offers.
    TestBed.resetTestingModule();
    const onTablet = await offer(messages, true, 'ipad');
    expect(onTablet.opened).toBe('https://store.test/ipad');
    // The log names the update by its usual address.
    expect(onTablet.trackActivity.mock.calls[0][0].des.data.url).toBe(messages.upgradeUrl);
  });

  it.each([
    ['the user puts it off', messages, 1],
    ['the server has no words for it', undefined, 0],
  ])('opens nothing when %s', async (_case, words, questions) => {
    const { asked, opened, trackActivity } = await offer(words, false);
    expect(asked).toBe(questions);
    expect(opened).toBeUndefined();
    expect(trackActivity).not.toHaveBeenCalled();
  });
});
