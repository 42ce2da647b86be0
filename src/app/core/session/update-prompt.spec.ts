import { TestBed } from '@angular/core/testing';
import { checkBuildUpdate } from '../helpers/build-info';
import { CommonService } from '../ui/common-service';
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
    const showCustomAlert = vi.fn(async () => 'later');
    TestBed.configureTestingModule({
      providers: [{ provide: CommonService, useValue: { showCustomAlert } }],
    });
    const prompt = TestBed.inject(UpdatePrompt);

    await prompt.checkBuildHashAndNotify();
    expect(showCustomAlert).not.toHaveBeenCalled();
    newest = 'b';
    await prompt.checkBuildHashAndNotify();
    expect(showCustomAlert).toHaveBeenCalledOnce();
    newest = 'c';
    await prompt.checkBuildHashAndNotify();
    expect(showCustomAlert).toHaveBeenCalledOnce();
    newest = 'b';
    expect(await checkBuildUpdate(), 'the next start').toMatchObject({ hasUpdate: true });
  });
});
