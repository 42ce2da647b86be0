/*
 * Taps on documents run through `FileActions` here on each of three platforms, against a fake HTTP
 * server and with the phone, the in-app browser and the messages mocked. `filesOn` builds the
 * injector for one platform and fills the shared `server` and `shared`; `present` uses it to take
 * one document from tap to end and returns what the viewer was given. A test that calls `present`
 * twice has to reset the TestBed in between, because a module that is already in use can't be
 * configured again. The mocks live outside the injector, so they keep their calls over such a
 * reset.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { environment } from '../../../environments/environment';
import { FileSource } from '../constants/app-constants';
import { InAppBrowser } from '../device/in-app-browser';
import { PhoneFiles } from '../device/phone-files';
import { PlatformInfo } from '../device/platform-info';
import { Page, Pages } from '../helpers/pages';
import { BusyOverlay } from '../state/busy-overlay';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { CommonService } from '../ui/common-service';
import { FileActions } from './file-actions';

type PlatformValue = 'ios' | 'android' | 'web';

const url = `${environment.cmisApiBaseUrl}42/plan.json?type=pdf`;
/**
 * One byte per character, which holds up to code 255; a higher one would wrap around.
 */
const bytes = (text: string) => Uint8Array.from(text, (char) => char.charCodeAt(0)).buffer;
/**
 * The four bytes "%PDF" become "JVBERg==". The type is that of a PDF although the answers name
 * none, because the blob is made with it.
 */
const data = `data:application/pdf;base64,${btoa('%PDF')}`;

const phoneFiles = { write: vi.fn(), open: vi.fn(), share: vi.fn() };
const browser = { open: vi.fn(), openOutside: vi.fn() };
const common = {
  showMessage: vi.fn(),
  showToast: vi.fn(),
};
let server: HttpTestingController;
let shared: SharedService;

function filesOn(platformValue: PlatformValue): FileActions {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: PlatformInfo, useValue: { platformValue, isNative: platformValue !== 'web' } },
      { provide: PhoneFiles, useValue: phoneFiles },
      { provide: InAppBrowser, useValue: browser },
      { provide: CommonService, useValue: common },
    ],
  });
  server = TestBed.inject(HttpTestingController);
  shared = TestBed.inject(SharedService);
  shared.userData.set({ authenticationToken: 'T1' } as UserData);
  return TestBed.inject(FileActions);
}

/** Taps a document, answers the request and waits until all is done. */
async function present(
  platform: PlatformValue,
  isDownloadDoc: boolean,
  answer: (request: ReturnType<HttpTestingController['expectOne']>) => void,
) {
  const show = vi.fn();
  const source = FileSource.CMIS;
  const presented = filesOn(platform).presentDocument({ url, source, isDownloadDoc }, show);
  // Overlay and request both start before the first `await` in `presentDocument`, so they can be
  // checked without waiting.
  expect(shared.isLoading()).toBe(true);
  answer(server.expectOne(url));
  await presented;
  expect(shared.isLoading()).toBe(false);
  // Each call has one viewer as its argument, so this is the list of viewers shown; an empty list
  // means that none opened.
  return show.mock.calls.flat();
}

beforeEach(() => {
  // Takes away calls and behaviour alike, so what a mock should do is set again below. The others
  // return undefined, which the code awaits as a success.
  vi.resetAllMocks();
  phoneFiles.write.mockImplementation((name: string) => {
    // The overlay has to stay until the file is written; only then does `handOver` end it.
    expect(shared.isLoading()).toBe(true);
    return Promise.resolve(`file:///Download/${name}`);
  });
  // Plain assignments, which `restoreAllMocks` doesn't undo; new mocks for each test keep the
  // calls apart.
  URL.createObjectURL = vi.fn(() => 'blob:1');
  URL.revokeObjectURL = vi.fn();
});
afterEach(() => vi.restoreAllMocks());

describe('a fetched document', () => {
  // Differs on purpose from "plan.pdf", the name that the link would give, so the tests see which
  // one was used.
  const file = "attachment; filename*=UTF-8''Plan%20A.pdf";
  const arrive = (request: ReturnType<HttpTestingController['expectOne']>) =>
    request.flush(bytes('%PDF'), { headers: { 'Content-Disposition': file } });

  it('shows in the viewer of a browser, or lands in its downloads', async () => {
    expect(await present('web', false, arrive)).toEqual([{ url: 'blob:1', type: 'pdf' }]);
    // The second document goes to the same `FileActions`, which still holds the address of the
    // first and must revoke it before showing the next.
    const next = TestBed.inject(FileActions).presentDocument({ url }, vi.fn());
    arrive(server.expectOne(url));
    await next;
    expect(URL.revokeObjectURL).toHaveBeenLastCalledWith('blob:1');

    TestBed.resetTestingModule();
    const saved: string[] = [];
    // A `function`, since an arrow would not get the clicked anchor as `this`.
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
      this: HTMLAnchorElement,
    ) {
      saved.push(this.download);
    });
    expect(await present('web', true, arrive)).toEqual([]);
    expect(saved).toEqual(['Plan A.pdf']);
  });

  it('shows over the app on an iPhone, or is shared from there', async () => {
    await present('ios', false, arrive);
    // The data address goes straight to the in-app browser, without a file on the phone.
    expect(browser.open.mock.calls).toEqual([[data, expect.anything()]]);

    TestBed.resetTestingModule();
    // The overlay must be gone before the share sheet comes up.
    phoneFiles.share.mockImplementation(() => expect(shared.isLoading()).toBe(false));
    await present('ios', true, arrive);
    expect(phoneFiles.write).toHaveBeenCalledWith('Plan A.pdf', btoa('%PDF'), true);
    expect(phoneFiles.share).toHaveBeenCalledWith('file:///Download/Plan A.pdf');
    // Also catches a failed check inside the mocks: `fetchFileFromBlob` takes what they throw for
    // a refusal of the phone, and the document would then go to the outside browser.
    expect(browser.openOutside).not.toHaveBeenCalled();
  });

  it('opens in another app on Android, or is kept there', async () => {
    await present('android', false, arrive);
    expect(phoneFiles.write).toHaveBeenCalledWith('Plan A.pdf', btoa('%PDF'), false);
    const written = 'file:///Download/Plan A.pdf';
    // Opened at the address that `write` returned, not at the link.
    expect(phoneFiles.open.mock.calls).toEqual([[written, 'application/pdf']]);

    TestBed.resetTestingModule();
    expect(await present('android', true, arrive)).toEqual([]);
    // The last call, because the one from the first half of the test is still recorded.
    expect(phoneFiles.write).toHaveBeenLastCalledWith('Plan A.pdf', btoa('%PDF'), true);
    expect(common.showToast).toHaveBeenCalledTimes(1);
    expect(browser.openOutside).not.toHaveBeenCalled();
  });

  // Each platform has its own way to open a document, so all three are checked for silence.
  it.each(['web', 'ios', 'android'] as const)('opens over no later page (%s)', async (platform) => {
    const shown = await present(platform, false, (request) => {
      const pages = TestBed.inject(Pages);
      // The page changes after the request and before its answer; a document that was only to be
      // looked at is then dropped.
      pages.enter(new Page(pages));
      arrive(request);
    });
    expect([shown, browser.open.mock.calls, phoneFiles.open.mock.calls]).toEqual([[], [], []]);
  });

  it("goes to the phone's own browser when the phone refuses it", async () => {
    // Replaces the behaviour set in `beforeEach`. The failed write leads to one message and a
    // result without success, upon which the link itself is opened.
    phoneFiles.write.mockRejectedValue(new Error('No room'));
    await present('android', false, arrive);
    expect(common.showMessage).toHaveBeenCalledTimes(1);
    expect(browser.openOutside).toHaveBeenCalledWith(url);
  });
});

describe('a document that does not come', () => {
  const fail = (request: ReturnType<HttpTestingController['expectOne']>) =>
    request.flush(null, { status: 500, statusText: 'Failed' });

  it('is left to whoever can show the link itself', async () => {
    // The viewer gets the link instead of a blob address. This needs `navigator.onLine` to be
    // true; offline, nothing more would happen.
    expect(await present('web', false, fail)).toEqual([{ url, type: 'pdf' }]);
    TestBed.resetTestingModule();
    expect(await present('ios', true, fail)).toEqual([]);
    expect(browser.openOutside).toHaveBeenCalledWith(url);
  });

  it('is told to who goes on without waiting, before any answer', async () => {
    // The request stays unanswered, so `giveUp` alone ends the wait. A download, or any document
    // on Android, would end here without the message.
    expect(await present('web', false, () => TestBed.inject(BusyOverlay).giveUp())).toEqual([]);
    expect(common.showMessage).toHaveBeenCalledTimes(1);
  });

  it("is not shown as one when the server's refusal comes in its place", async () => {
    // Comes with HTTP status 200, so only the body tells it from a file. With 401 in the body no
    // message would show.
    const refuse = { status: 0, message: 'This patient has moved.' };
    const shown = await present('web', false, (request) =>
      request.flush(bytes(JSON.stringify(refuse))),
    );
    expect(shown).toEqual([]);
    expect(common.showMessage).toHaveBeenCalledWith(refuse.message, { isFailure: true });
  });
});

// The host decides, not how an address begins: in the last row "files.localhost" is just the user
// part before the "@", and the host is elsewhere.test.
it.each([
  [url, 'T1'],
  [`${environment.visitScheduleAttachmentUrl}/a.pdf`, 'T1'],
  ['https://elsewhere.test/a.pdf', null],
  [`${environment.cmisApiBaseUrl.replace('files.', 'files.evil.')}a.pdf`, null],
  [`https://files.localhost@elsewhere.test/a.pdf`, null],
])('asks %s with the token %s', (address, token) => {
  void filesOn('web').presentPdfFromLink({ url: address });
  expect(server.expectOne(address).request.headers.get('Authentication-Token')).toBe(token);
});

it('offers what no viewer can show as a download', () => {
  const files = filesOn('web');
  const base = environment.visitScheduleAttachmentUrl;
  // The number at the end matches the index 2 passed below. The link must be in the page, or
  // `getElementById` would not find it.
  const link = Object.assign(document.createElement('a'), { id: 'attach-uploaded-file-link-2' });
  document.body.append(link);
  const propsOf = (name: string) =>
    files.fetchImageViewerModalProps({ name, file_path: '/uploads/7/' }, 2);

  const viewed = `${base}/uploads/7/scan.Png`;
  expect(propsOf('scan.Png')).toEqual({ url: viewed, downloadUrl: viewed, type: 'image' });
  expect(propsOf('scan.pdf')?.type).toBe('pdf');
  // The "#" becomes "%23", or the rest of the name would be cut off as a fragment; the space stays
  // as it is.
  expect(propsOf('Wound #2.pdf')?.url).toBe(`${base}/uploads/7/Wound %232.pdf`);
  // Files that have a viewer leave the link alone; the next one, which has none, sets it.
  expect(link.href).toBe('');
  expect(propsOf('plan.DOCX')).toBeUndefined();
  expect(link.href).toBe(`${base}/uploads/7/plan.DOCX`);
  link.remove();
});
