/*
 * Checks that calls through a lazily loaded service wait for its code, run in the order they were
 * made, and can fetch the code anew after a failure. Each test puts its own loader under the one
 * token and so decides when the class arrives.
 */
import { Service } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AreaLoader, LazyArea, areaToken } from './lazy-area';

@Service()
class Diary {
  readonly entries: string[] = [];
}

const DIARY = areaToken<Diary>('diary');

function lazyDiary(loader: AreaLoader<Diary>): LazyArea<Diary> {
  TestBed.configureTestingModule({ providers: [{ provide: DIARY, useValue: loader }] });
  // `LazyArea` calls `inject` in a field initialiser, so constructing it outside an injection
  // context would throw.
  return TestBed.runInInjectionContext(() => new LazyArea(DIARY));
}

describe('LazyArea', () => {
  it('keeps the calls that were made while the code loaded, in their order', async () => {
    let arrive!: (type: typeof Diary) => void;
    const diary = lazyDiary(() => new Promise((resolve) => (arrive = resolve)));
    const calls = ['a', 'b'].map((entry) => diary.call(({ entries }) => entries.push(entry)));
    expect(diary.loaded()).toBeUndefined();
    // `arrive` is already set, because the first `call` runs the loader before it first waits.
    arrive(Diary);
    await Promise.all(calls);
    expect(diary.loaded()?.entries).toEqual(['a', 'b']);
  });

  it('asks again for code that did not arrive', async () => {
    const diary = lazyDiary(
      vi.fn().mockRejectedValueOnce(new Error('lost')).mockResolvedValue(Diary),
    );
    await expect(diary.call(() => 1)).rejects.toThrow('lost');
    await expect(diary.call(() => 2)).resolves.toBe(2);
  });
});
