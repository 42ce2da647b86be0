/*
 * Feeds sample messages to previewOf and compares the outcome as text: the label where a file was
 * found, otherwise the markup that is left. One table can thus cover both shapes of a preview.
 */
import { previewOf } from './message-preview';

function shown(message: string): string {
  const preview = previewOf(message);
  if ('label' in preview) return preview.label;
  // A fragment has no innerHTML, so a div serialises it. Trimming hides the spaces put around an
  // outer block, not those inside one.
  const box = document.createElement('div');
  box.append(preview.content);
  return box.innerHTML.trim();
}

/**
 * Its src alone would make it an image, but the data attributes rule that out. Beside a plain
 * image it loses, because images come first among the kinds.
 */
const pdf = `<img data-mediaType='pdf' data-cmisFile='true' data-src='/a.pdf' src='/pdf.png'/>`;

it.each([
  [`<IMG data-mediaType="IMAGE" src='/a.png'/>`, 'PREVIEW.IMAGE'],
  [`${pdf}<img src='/a.png'>`, 'PREVIEW.IMAGE'],
  ['<img data-mediaType= video data-src= /a.mp4 src= /a.mp4?type=thumbnail />', 'PREVIEW.VIDEO'],
  [pdf, 'PREVIEW.PDF'],
  [`<img data-mediaType='excel' src='/x.png'>`, 'PREVIEW.EXCEL'],
  [`<img data-src='/a.odt' src='/doc.png'>`, 'PREVIEW.DOCUMENT'],
  [`<audio controls> <source src='/a.mp3' type='audio/mpeg' > Audio </audio>`, 'PREVIEW.AUDIO'],
  ['Type &lt;img src= there', 'Type &lt;img src= there'],
  [`<div class="callout-content">${pdf}</div>Got it`, 'Got it'],
  [
    'One<br>two <b class="mention" style="color: red">@Ann</b>',
    'One two <b class="mention">@Ann</b>',
  ],
  ['Take 5 ml<div>3 times</div>', 'Take 5 ml<div> 3 times </div>'],
  ['<script>go()</script><a href="/x" onclick="go()">Pay</a><input>', '<a>Pay</a>'],
])('previews %s', (message, expected) => {
  expect(shown(message)).toBe(expected);
});
