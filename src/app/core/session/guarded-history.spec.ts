/*
 * Drives GuardedHistory on the browser's real history, where a step is only known once it is made,
 * so the tests wait for a promise or poll after Back. They write entries as the router would, step
 * back, and check what the listener hears and where the browser ends up.
 */
import { BrowserPlatformLocation, LocationStrategy, PlatformLocation } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { GuardedHistory } from './guarded-history';

describe('GuardedHistory', () => {
  it('keeps the page that came while a step back was undone', async () => {
    TestBed.configureTestingModule({
      providers: [
        { provide: LocationStrategy, useClass: GuardedHistory },
        { provide: PlatformLocation, useClass: BrowserPlatformLocation },
      ],
    });
    const guarded = TestBed.inject(LocationStrategy) as GuardedHistory;
    const heard = vi.fn();
    guarded.onPopState(heard);
    guarded.pushState({ navigationId: 1 }, '', '/list', '');
    guarded.pushState({ navigationId: 2 }, '', '/document', '');
    const undone = new Promise<void>((resolve) => {
      // The replacement comes while the browser is on its way from /list to /document again. It
      // has to wait among the late writes; written at once it would overwrite /list.
      guarded.hold = () => {
        queueMicrotask(() => guarded.replaceState({ navigationId: 3 }, '', '/thanks', ''));
        return () => {
          resolve();
          return false;
        };
      };
    });

    history.back();
    await undone;
    expect(location.pathname).toBe('/thanks');
    expect(heard).not.toHaveBeenCalled();
    guarded.hold = () => undefined;
    history.back();
    await expect.poll(() => location.pathname).toBe('/list');
  });

  describe('at another entry of the page that is shown', () => {
    function show(url: string) {
      // Drops the note that an earlier test left in this entry. The strategy reads its first
      // number there when it is injected, so the entries count from 0.
      history.replaceState(null, '', '/start');
      TestBed.configureTestingModule({
        providers: [
          { provide: LocationStrategy, useClass: GuardedHistory },
          { provide: PlatformLocation, useClass: BrowserPlatformLocation },
          { provide: Router, useValue: { url, lastSuccessfulNavigation: () => null } },
        ],
      });
      const guarded = TestBed.inject(LocationStrategy) as GuardedHistory;
      const heard = vi.fn();
      guarded.onPopState(() => heard(location.pathname));
      return { guarded, heard };
    }

    it('goes past it', async () => {
      const { guarded, heard } = show('/inbox');
      guarded.pushState({ navigationId: 1 }, '', '/home', '');
      guarded.pushState({ navigationId: 2 }, '', '/inbox', '');
      guarded.pushState({ navigationId: 3 }, '', '/chat', '');
      // The entries are now 1 /home, 2 /inbox and 3 /inbox. Back reaches 2, which matches the
      // shown page, so the strategy steps on to 1 and only that is heard.
      guarded.replaceState({ navigationId: 4 }, '', '/inbox', '');

      history.back();
      await expect.poll(() => heard.mock.calls).toEqual([['/home']]);
    });

    it('stays there when two quick steps lead to it', async () => {
      const { guarded, heard } = show('/home');
      guarded.pushState({ navigationId: 1 }, '', '/home', '');
      guarded.pushState({ navigationId: 2 }, '', '/profile', '');
      guarded.pushState({ navigationId: 3 }, '', '/home', '');

      history.back();
      await expect.poll(() => heard.mock.calls).toEqual([['/profile']]);
      // The router stub still says /home, as after a quick second step, but the shown entry is
      // /profile. The addresses differ, so the step is not taken for a double.
      history.back();
      await expect.poll(() => heard.mock.calls).toEqual([['/profile'], ['/home']]);
    });

    it('lets the app hold back the step that leads out of it', async () => {
      const { guarded } = show('/inbox');
      guarded.replaceState({ navigationId: 1 }, '', '/inbox', '');
      guarded.pushState({ navigationId: 2 }, '', '/chat', '');
      guarded.replaceState({ navigationId: 3 }, '', '/inbox', '');
      const closeMenu = vi.fn(() => false);
      // Back leads from entry 1 to entry 0 with the same address. Nothing lies below 0 to go on
      // to, so the step counts as leaving.
      guarded.hold = ({ leadsTo }) => (leadsTo === 'outside' ? closeMenu : undefined);

      history.back();
      await expect.poll(() => closeMenu.mock.calls).toHaveLength(1);
      expect(guarded.getState()).toEqual({ navigationId: 3 });
    });
  });
});
