/*
 * Checks shownMarkup on real DOM nodes: which URLs get the token, which texts become links, what
 * survives the cleaning, which mentions are marked and how files get their controls. The cases go
 * through show, which renders for reader 34 with a fixed token, so the expectations can search for
 * both.
 */
import { environment } from '../../../environments/environment';
import { shownMarkup } from './shown-markup';

const own = `${environment.apiServer}/files`;
const labels = {
  open: (name: string) => `Open ${name}`,
  download: (name: string) => `Get ${name}`,
};

function show(markup: string): HTMLElement {
  const box = document.createElement('div');
  box.append(shownMarkup(markup, { userId: 34, token: 'secret', labels }));
  return box;
}

/**
 * The ng-click makes the picture a button rather than a plain span, and the title is the name that
 * its labels read out.
 */
const picture = (url: string) =>
  `<img data-mediaType='image' src='${url}' ng-click='showCmisImage($event)' title='pump.png'/>`;

// A row with one URL expects it unchanged, by the default of shown. The token joins an existing
// query with & and goes before the fragment. Our server's name before an @ or within a query still
// leads to another host, so those get none.
it.each([
  [`${own}/a.png`, `${own}/a.png?auth=secret`],
  [`${own}/a.png?v=2#top`, `${own}/a.png?v=2&auth=secret#top`],
  [`${own}/a.png?auth=old`, `${own}/a.png?auth=old`],
  [`${environment.apiServer}/webapp/www/img/pdf.png`],
  ['https://thief.example/a.png'],
  ['//thief.example/a.png'],
  [`${environment.apiServer}@thief.example/a.png`],
  [`https://thief.example/?${own}`],
])('loads the picture %s with the token only from our servers', (url, shown = url) => {
  const box = show(picture(url));
  expect(box.querySelector('img')!.getAttribute('src')).toBe(shown);
  // Splitting by the token and taking off 1 counts it in the whole HTML, so it must not turn up in
  // the download icon's data-src either.
  expect(box.innerHTML.split('secret').length - 1).toBe(shown.includes('secret') ? 1 : 0);
});

it.each([
  ['See https://a.example/x?y=1, or www.b.org.', ['https://a.example/x?y=1', 'https://www.b.org']],
  ['<b>ann@larkfield.org</b>', ['mailto:ann@larkfield.org']],
  ['Take 2.5mg.so then @ noon, file:///etc/passwd', []],
  ['<a href="https://a.example">https://b.example</a>', ['https://a.example']],
  ['<a href="javascript:alert(1)">here</a>', []],
])('links in %s', (markup, urls) => {
  const box = show(markup);
  const links = [...box.querySelectorAll('a[href]')];
  expect(links.map((link) => link.getAttribute('href'))).toEqual(urls);
  expect(links.every((link) => link.matches('[target=_blank][rel~=noopener]'))).toBe(true);
  // Linking may wrap text but must not alter it: what is shown equals the markup without its tags.
  expect(box.textContent).toBe(markup.replace(/<[^>]*>/g, ''));
});

it('runs nothing, also when the markup was hidden in bytes that are decoded first', () => {
  const box = show(
    '<img src=x onerror=alert(1)>\u00c0\u00bcscript>alert(1)\u00c0\u00bc/script>Caf\u00c3\u00a9',
  );
  expect(box.innerHTML).toBe('<img src="x">Café');
});

it("marks the reader's mentions and no others, whatever the sender claims", () => {
  const box = show(
    '<span class="mention" attr.data-target="34">Ann</span>' +
      '<span class="mention active" attr.data-target="35">Tom</span>',
  );
  // Tom's span arrives as active but targets 35, so the class is taken off; Ann's targets 34 and
  // gains it.
  expect([...box.querySelectorAll('.active')].map((one) => one.textContent)).toEqual(['Ann']);
});

it('gives each file one download control, a picture for its full size', () => {
  const box = show(
    `<br>${picture(`${own}/thumb_180x116/a.png`)} <span class="show-download-options"></span>` +
      `<br><img data-mediaType='pdf' data-src='${own}/b%231.pdf' ng-click='showPdfOrDocs($event)' title='b.pdf'>`,
  );
  const controls = [...box.querySelectorAll('.show-download-options')];
  expect(controls.map((one) => one.getAttribute('aria-label'))).toEqual([
    'Get pump.png',
    'Get b.pdf',
  ]);
  // The icon's data-src is encoded once as a whole, so one decoding gives the URL back, with its
  // own %23 intact and the picture's thumbnail folder gone.
  expect(
    controls.map((one) => decodeURIComponent(one.firstElementChild!.getAttribute('data-src')!)),
  ).toEqual([`${own}/a.png`, `${own}/b%231.pdf`]);
});
