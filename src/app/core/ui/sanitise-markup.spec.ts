/*
 * Feeds markup to sanitiseMarkup and compares the exact string that comes back. One table holds
 * what must be removed or changed, the other what must survive untouched, so a rule made stricter
 * or looser shows up in one of them.
 */
import { expect, it } from 'vitest';
import { sanitiseMarkup } from './sanitise-markup';

// Several rows hide the same thing in different ways. The parser turns "java&#9;script&colon;"
// into "java", a tab and "script:", and plain() drops the tab, so SCRIPT_URL matches.
// "javascript%3A" matches once decoded, and "posi\74ion" becomes "position" in the browser's own
// reading of the style.
it.each([
  ['<script>alert(1)</script>a', 'a'],
  ['<img src="x" onerror="alert(1)">', '<img src="x">'],
  ['<a href="javascript:alert(1)">a</a>', '<a>a</a>'],
  ['<a href=" java&#9;script&colon;alert(1)">a</a>', '<a>a</a>'],
  ['<a href="data:text/html,<script>alert(1)</script>">a</a>', '<a>a</a>'],
  ['<img data-src="javascript%3Aalert(1)">', '<img>'],
  ['<img ng-src="vbscript:x">', '<img>'],
  ['<iframe src="https://a.test"></iframe>a', 'a'],
  ['<iframe srcdoc="<script>alert(1)</script>"></iframe>a', 'a'],
  ['<svg><a xlink:href="javascript:alert(1)"><text>a</text></a></svg>b', 'b'],
  ['<svg><animate onbegin="alert(1)" attributeName="x"></animate></svg>b', 'b'],
  [
    '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=1 onerror=alert(1)&gt;">',
    '',
  ],
  ['<b style="width: expression(alert(1))">a</b>', '<b>a</b>'],
  ['<b style="background: url(java/**/script:alert(1))">a</b>', '<b>a</b>'],
  [
    '<a style="posi\\74ion: fixed; inset: 0" href="https://a.test">a</a>',
    '<a href="https://a.test">a</a>',
  ],
  ['<button popovertarget="a">a</button><b popover>b</b>', '<button>a</button><b>b</b>'],
  ['<style>body { display: none }</style>a', 'a'],
  ['<form action="https://a.test"><b>a</b></form>', '<b>a</b>'],
  ['<ion-icon name="x" onclick="alert(1)"></ion-icon>', '<ion-icon name="x"></ion-icon>'],
  ['<ion-icon src="https://a.test/x.svg"></ion-icon>', '<ion-icon></ion-icon>'],
  ['<b onclick=alert(1)//', ''],
  [
    '<a href="https://a.test" target="_blank">a</a>',
    '<a href="https://a.test" target="_blank" rel="noopener noreferrer">a</a>',
  ],
])('cleans %s', (markup, expected) => {
  expect(sanitiseMarkup(markup)).toBe(expected);
});

// Input has to be spelt as the browser writes it out, such as `controls=""` or "color: red;", or
// it would differ without any rule at work. The encoded "https%3A%2F%2F" stays encoded because
// plain() decodes only a copy for the check.
it.each([
  'Ann &amp; Bob <b class="mention" data-id="5" style="color: red;">@Cy</b><br>',
  '<a href="mailto:a@b.test">a</a> <a href="tel:+123">b</a> <a href="/home?x=1#y">c</a>',
  '<img src="data:image/png;base64,iVBORw0KGgo=" title="a" alt="b">',
  '<b title="Data: 5 mg">a</b>',
  '<img src="blob:https://a.test/5">',
  '<img data-mediatype="pdf" data-cmisfile="true" data-src="https://a.test/a%20b.pdf" ng-click="showPdfOrDocs($event)" title="a" class="file-thumbnail" src="assets/pdf.png">',
  '<span class="show-download-options"><ion-icon name="cloud-download" ng-click="showDocumentOptionForMobile($event)" data-src="https%3A%2F%2Fa.test%2Fa.pdf" data-mediatype="pdf"></ion-icon></span>',
  '<audio controls=""> <source src="https://a.test/a.mp3" type="audio/mpeg"> </audio>',
  '<table><tbody><tr><td colspan="2">a</td></tr></tbody></table><ul><li>b</li></ul>',
])('keeps %s', (markup) => {
  expect(sanitiseMarkup(markup)).toBe(markup);
});

it('takes a missing text for an empty one', () => {
  // OutsideMarkup passes its input on as it is, and that is undefined until somebody sets it.
  expect([sanitiseMarkup(undefined), sanitiseMarkup(null)]).toEqual(['', '']);
});
