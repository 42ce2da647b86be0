import { TestBed } from '@angular/core/testing';
import { checkBuildUpdate } from '../helpers/build-info';
import { Questions } from '../ui/questions';
import { UpdatePrompt } from './update-prompt';

describe('UpdatePrompt', () => {
  afterEach(() => {
    vi.unstubAllGlobals();
    sessionStorage.clear();
  });

  it('offers a newer build until the user puts it off', async () => {
    let newest = 'a';
    vi.stubGlobal('fetch', async (address: string) =>
      Response.json({ hash: address.includes('?t=') ? newest : 'a' }),
    );
    const ask = vi.fn(async () => false);
    TestBed.configureTestingModule({
      providers: [{ provide: Questions, useValue: { ask } }],
    });
    const prompt = TestBed.inject(UpdatePrompt);

    await prompt.checkBuildHashAndNotify();
    expect(ask).not.toHaveBeenCalled();
    newest = 'b';
    await prompt.checkBuildHashAndNotify();
    expect(ask).toHaveBeenCalledOnce();
    newest = 'c';
    await prompt.checkBuildHashAndNotify();
    expect(ask).toHaveBeenCalledOnce();
    newest = 'b';
    expect(await checkBuildUpdate(), 'the next start').toMatchObject({ hasUpdate: true });
  });
});
