/*
 * Tests how chat files are checked, uploaded and written as markup. The markup is parsed into real
 * elements, so the tests see what a browser would make of it. Uploads run against Angular's HTTP
 * test controller, which supplies the server's answer. Every test starts from a fresh live session
 * with a stubbed translator.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { openLiveSession } from '../../../testing/live-session';
import { TextService } from '../../core/ui/text-service';
import { AttachmentMarkupService } from './attachment-markup-service';
import { ChatUploads } from './chat-uploads';
import { checkFiles } from './file-checks';

/**
 * A file's size normally follows from its content. Overriding it allows a 21 MB file without the
 * bytes. The type stays empty, which matters for the uploads below.
 */
const file = (name: string, size = 1) =>
  Object.defineProperty(new File([], name), 'size', { value: size });

/**
 * Content of a template is inert: images don't load and handlers don't run while it is inspected.
 */
function parse(markup: string): DocumentFragment {
  const template = document.createElement('template');
  template.innerHTML = markup;
  return template.content;
}

beforeEach(() => {
  // The stub joins the values with ': ' or, without any, returns the key, so the expected messages
  // show both the name and the reason.
  const translate = (key: string, values = {}) => Object.values(values).join(': ') || key;
  return openLiveSession([{ provide: TextService, useValue: { translate } }]).then(() => undefined);
});

describe('the attachment builder', () => {
  it.each(['image/png', 'video/mp4', 'audio/mpeg', 'application/pdf', 'application/x-unknown'])(
    'lets neither the address nor the name of an %s file add markup',
    (mime) => {
      const builder = TestBed.inject(AttachmentMarkupService);
      const hostile = `x' onerror=alert(1) "><b>`;
      const attack = builder.fileFormatTypeTofileTag(`http://h/${hostile}`, hostile, mime);
      const plain = builder.fileFormatTypeTofileTag('http://h/x', 'x', mime);
      // Only tag and attribute names are compared. An unescaped quote or bracket would show up as
      // an extra `onerror` or `b`.
      const outline = ({ message, downloadIcon }: typeof plain) =>
        [...parse(message + downloadIcon).querySelectorAll('*')].map((one) => [
          one.tagName,
          ...one.getAttributeNames(),
        ]);
      expect(outline(attack)).toEqual(outline(plain));
      // Escaping must not damage the address either: parsing and decoding give back exactly what
      // went in.
      const source = parse(attack.downloadIcon).querySelector('ion-icon')?.getAttribute('data-src');
      expect(decodeURIComponent(source ?? '')).toBe(`http://h/${hostile}`);
    },
  );

  it('writes a picture as other clients read it', () => {
    const builder = TestBed.inject(AttachmentMarkupService);
    const url = builder.constructFileUrl('image', '../a b.png');
    // The slash in the name becomes %2F, so '../' cannot leave the user's folder.
    expect(url).toMatch(/\/uploads\/34\/image\/thumb_180x116\/\.\.%2Fa%20b\.png$/);
    expect(builder.fileFormatTypeTofileTag('u', "it's@call--17.png", 'IMAGE/PNG').message).toBe(
      "<img data-mediaType='image' src='u' ng-click='showCmisImage($event)' title= 'its.png' class='image-download-max-width' ng-src='u'/>",
    );
  });
});

it('sorts a pick by what is wrong with each file', () => {
  const pick = [file('big.pdf', 21 * 2 ** 20), file('run.exe'), file('a.PDF'), file('b.mov')];
  // Taking the first file of each group means that none of the four may be empty.
  const names = Object.values(checkFiles(pick, 9)).map((files: File[]) => files[0].name);
  expect(names).toEqual(['a.PDF', 'big.pdf', 'run.exe', 'b.mov']);
});

describe('an upload', () => {
  const stored = (msg: string, view: string) => ({ success: true, msg, view });

  function upload(names: string[], reply: object | null, status = 200) {
    const outcome = TestBed.inject(ChatUploads).upload(
      names.map((name) => file(name)),
      'message',
    );
    // Exactly one request may match, so several files must travel together.
    TestBed.inject(HttpTestingController)
      .expectOne(({ url }) => url.endsWith('chatfile-upload.php'))
      .flush(reply, { status, statusText: 'Answer' });
    return outcome;
  }

  it('gives every allowed file a tag', async () => {
    // Without a file type, the MIME type comes from the reply's view and stored name. That makes
    // '2.mov' a document although its view is 'video'.
    const reply = [stored('1.xlsx', 'document'), stored('2.mov', 'video'), stored('3.pdf', 'pdf')];
    expect(await upload(['a.xlsx', 'b.mov', 'c.pdf'], reply)).toMatchObject({
      tags: [{ type: 'document' }, { type: 'document' }, { type: 'pdf' }],
    });
  });

  // The first file is stored in both cases, yet no tags come back. In the second, the reply is one
  // entry short, so the general message stands in for the reason.
  it.each([
    [[stored('1.pdf', 'pdf'), { success: false, msg: 'Infected' }], '&lt;b&gt;.pdf: Infected'],
    [[stored('1.pdf', 'pdf')], '&lt;b&gt;.pdf: ERROR_MESSAGES.SOMETHING_WENT_WRONG'],
  ])('is refused as a whole by the answer %j, which names the file', async (reply, message) => {
    expect(await upload(['a.pdf', '<b>.pdf'], reply)).toEqual({ status: 'refused', message });
  });

  it('tells a failed request from a refusal', async () => {
    // A 500 is an answer from the server, so the status is 'failed' and not 'unreachable'.
    expect(await upload(['a.pdf'], null, 500)).toEqual({ status: 'failed' });
  });
});
