import { BrowserPlatformLocation, LocationStrategy, PlatformLocation } from '@angular/common';
import { TestBed } from '@angular/core/testing';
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
});
