/*
 * Builds the header with stubbed services around the real `SharedService`, then checks which
 * buttons it offers, when a late menu may still open, and what it reports. `open` sets the user
 * and inputs before the first rendering, because the header logs the page and prepares the help
 * only once, at its start. The stubs are shared by all tests, so their calls are cleared after
 * each one.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { MenuController } from '@ionic/angular/menu-controller';
import { ActivityService } from '../../core/activity/activity-service';
import { ConfigKeys } from '../../core/constants/config-keys';
import { HelpWidget } from '../../core/device/help-widget';
import { PlatformInfo } from '../../core/device/platform-info';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { HeaderComponent } from './header-component';

const { elevioStaff, showElevio, showTalentlmsTutorial, talentlmsIdpId, talentlmsUrl } = ConfigKeys;
/**
 * All three settings are needed for the tutorial button; the cases below blank one at a time to
 * show that it then disappears.
 */
const tutorials = {
  [showTalentlmsTutorial]: '1',
  [talentlmsUrl]: 'https://learn.test',
  [talentlmsIdpId]: 'idp',
};

describe('HeaderComponent', () => {
  const widget = { setSettings: vi.fn(), setUser: vi.fn(), enable: vi.fn(), open: vi.fn() };
  const activity = { pageAccess: vi.fn(), trackActivity: vi.fn() };
  const status = signal(true);

  // What a case gives in `user` replaces the defaults whole: a case with its own `config` keeps
  // group "2", and one with group "3" is a patient.
  async function open(
    user: { group?: string; config?: Record<string, string> } = {},
    inputs: Record<string, unknown> = {},
  ) {
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        { provide: ActivityService, useValue: activity },
        { provide: HelpWidget, useValue: { isAvailable: true, load: async () => widget } },
        { provide: PlatformInfo, useValue: { isNative: false, platformValue: 'web' } },
        {
          provide: SocketService,
          useValue: {
            get status() {
              return status();
            },
          },
        },
      ],
    });
    const shared = TestBed.inject(SharedService);
    shared.userData.set({
      userId: 5,
      tenantName: 'Clinic',
      group: '2',
      config: {},
      ...user,
    } as UserData);
    const fixture = TestBed.createComponent(HeaderComponent);
    Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
    await fixture.whenStable();
    const page: HTMLElement = fixture.nativeElement;
    const buttons = () => [...page.querySelectorAll('button')].map(({ id }) => id);
    return { fixture, page, buttons, shared };
  }

  // The header reads the session storage and the path when it is created, so leftovers of a
  // visitor's case would change the buttons in the next test.
  afterEach(() => {
    sessionStorage.clear();
    history.replaceState(null, '', '/');
    vi.clearAllMocks();
  });

  // The ids are compared as a whole list, so an extra button or another order fails too.
  it.each<[string, Parameters<typeof open>, string[]]>([
    ['a nurse', [], ['header-menu-button', 'socket-icon']],
    [
      'a nurse with help and tutorials',
      [{ config: { [showElevio]: '1', ...tutorials } }],
      ['header-menu-button', 'socket-icon', 'help-icon', 'tutorial-icon'],
    ],
    [
      'a patient, who gets no tutorials',
      [{ group: '3', config: { [showElevio]: '1', ...tutorials } }],
      ['header-menu-button', 'socket-icon', 'help-icon'],
    ],
    [
      'a nurse without an address for tutorials',
      [{ config: { ...tutorials, [talentlmsUrl]: '' } }],
      ['header-menu-button', 'socket-icon'],
    ],
    [
      'a nurse whom the learning site cannot know',
      [{ config: { ...tutorials, [talentlmsIdpId]: '' } }],
      ['header-menu-button', 'socket-icon'],
    ],
    [
      'a page without these buttons',
      [{ config: { [showElevio]: '1' } }, { hideSocketButton: true, hideHelpButton: true }],
      ['header-menu-button'],
    ],
  ])('offers its buttons to %s', async (_case, [user, inputs], expected) => {
    expect((await open(user, inputs)).buttons()).toEqual(expected);
  });

  it.each([
    ['/form-appless-signview', ['header-menu-button']],
    ['/appLessMessage', ['header-menu-button', 'socket-icon']],
  ])('offers a visitor who came by %s the connection only in a chat', async (link, expected) => {
    // Both must be set before `open`, since the header looks at them once and does not follow
    // later changes.
    sessionStorage.setItem('isVirtual', 'true');
    history.replaceState(null, '', link);
    expect((await open({ config: { [showElevio]: '1' } })).buttons()).toEqual(expected);
  });

  it('shows what the organisation switches on while the page is open', async () => {
    const { buttons, fixture, shared } = await open();
    // A new object is needed: a signal compares by identity and would not tell anyone of a config
    // changed in place.
    shared.userData.update((user) => ({ ...user!, config: tutorials }));
    await fixture.whenStable();
    expect(buttons()).toContain('tutorial-icon');
  });

  // The state is set as properties of the element. It is removed once the test ends, so that a
  // focused frame or a presented popover does not hold back the menu in the next case.
  const put = <Kind extends HTMLElement>(element: Kind, state = {}) => {
    document.body.append(Object.assign(element, state));
    onTestFinished(() => element.remove());
    return element;
  };
  // Dispatched on the body, it reaches both the listener there and the capturing ones on the
  // document.
  const notice = (type: string) => document.body.dispatchEvent(new Event(type, { bubbles: true }));

  // A tap or key settles the wait with "no" at once, and the later `ionMenuChange` is ignored. The
  // frame and the popover send no such event; they are noticed only when the menu arrives.
  it.each<[string, () => unknown, number]>([
    ['waits for the menu', () => undefined, 1],
    ['taps something else', () => notice('pointerdown'), 0],
    ['types', () => notice('keydown'), 0],
    ['types in a frame', () => put(document.createElement('iframe')).focus(), 0],
    ['is asked', () => put(document.createElement('ion-popover'), { presented: true }), 0],
  ])('opens a menu that comes late to who %s meanwhile', async (_what, act, opened) => {
    const { page } = await open();
    const menu = TestBed.inject(MenuController);
    // No menu yet, which sends `openMenu` into its wait instead of opening at once.
    vi.spyOn(menu, 'get').mockResolvedValue(undefined);
    const openMenu = vi.spyOn(menu, 'open').mockResolvedValue(true);
    page.querySelector<HTMLElement>('#header-menu-button')!.click();
    // Lets the promise of `get` settle, so that the header is listening before anything happens.
    // Without this, both events would pass unheard.
    await new Promise((heard) => setTimeout(heard));
    act();
    notice('ionMenuChange');
    // The answer passes through further promises before `open` is called, so a count taken right
    // away would be too early.
    await new Promise((heard) => setTimeout(heard));
    expect(openMenu).toHaveBeenCalledTimes(opened);
  });

  it('tells the help centre who asks, and opens it', async () => {
    // The staff groups are a comma-separated list with "a" twice; the call expected below holds it
    // once.
    const config = { [showElevio]: '1', [elevioStaff]: 'a,b,a' };
    const { page } = await open({ config });
    // The help centre is set up only when the page is idle, hence the long limit.
    await vi.waitFor(() => expect(widget.setUser).toHaveBeenCalled(), 10_000);
    expect(widget.setUser).toHaveBeenCalledWith({
      first_name: '5 - Clinic',
      groups: ['platformUser', 'appType:desktop', 'userType:staff', 'a', 'b'],
    });
    page.querySelector<HTMLElement>('#help-icon')!.click();
    await vi.waitFor(() => expect(widget.open).toHaveBeenCalledOnce());
    expect(activity.trackActivity).toHaveBeenCalledOnce();
  });

  // `subHead` wins over the title in the log, while the heading still shows the title.
  it('reports the page under its second name where it has one, and keeps markup in titles', async () => {
    const { page } = await open({}, { headerTitle: 'Ann <b>Lee</b>', subHead: 'Visit' });
    expect(activity.pageAccess).toHaveBeenCalledExactlyOnceWith('Visit');
    expect(page.querySelector('h1')!.innerHTML).toContain('Ann <b>Lee</b>');
  });
});
