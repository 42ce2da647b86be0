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

  it('goes past another entry of the page that is shown', async () => {
    TestBed.configureTestingModule({
      providers: [
        { provide: LocationStrategy, useClass: GuardedHistory },
        { provide: PlatformLocation, useClass: BrowserPlatformLocation },
        { provide: Router, useValue: { url: '/inbox', lastSuccessfulNavigation: () => null } },
      ],
    });
    const guarded = TestBed.inject(LocationStrategy) as GuardedHistory;
    const heard = vi.fn();
    guarded.onPopState(() => heard(location.pathname));
    guarded.pushState({ navigationId: 1 }, '', '/home', '');
    guarded.pushState({ navigationId: 2 }, '', '/inbox', '');
    guarded.pushState({ navigationId: 3 }, '', '/chat', '');
    guarded.replaceState({ navigationId: 4 }, '', '/inbox', '');

    history.back();
    await expect.poll(() => heard.mock.calls).toEqual([['/home']]);
  });
});
