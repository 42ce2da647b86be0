/*
 * Checks when a user is asked about a newer build, by pairing a page marked as build "a" with a
 * faked server hash and a question that the test answers by hand.
 */
import { TestBed } from '@angular/core/testing';
import { Questions } from '../ui/questions';
import { UnsavedInput } from '../unsent/unsaved-input';
import { UpdatePrompt } from './update-prompt';

describe('UpdatePrompt', () => {
  afterEach(() => {
    vi.unstubAllGlobals();
    sessionStorage.clear();
    document.head.innerHTML = '';
  });

  it('offers a newer build, once at a time, until the user puts it off', async () => {
    document.head.innerHTML = '<meta name="build" content="a">';
    let newest = 'a';
    vi.stubGlobal('fetch', async () => Response.json({ hash: newest }));
    // Replaced by the promise's resolver once the question is asked, so calling it earlier would
    // answer nothing.
    let answer = (_isWanted: boolean) => {};
    const ask = vi.fn(() => new Promise<boolean>((resolve) => (answer = resolve)));
    TestBed.configureTestingModule({
      providers: [
        { provide: Questions, useValue: { ask } },
        { provide: UnsavedInput, useValue: {} },
      ],
    });
    const prompt = TestBed.inject(UpdatePrompt);

    await prompt.checkBuildHashAndNotify();
    expect(ask).not.toHaveBeenCalled();
    newest = 'b';
    // Not awaited here: it stays pending until the question is answered, and waiting would hang
    // the test.
    const asked = prompt.checkBuildHashAndNotify();
    await prompt.checkBuildHashAndNotify();
    expect(ask).toHaveBeenCalledOnce();
    answer(false);
    await asked;
    // Differs from both "a" and the refused "b", so the silence must come from the refusal.
    newest = 'c';
    await prompt.checkBuildHashAndNotify();
    expect(ask).toHaveBeenCalledOnce();
  });
});
