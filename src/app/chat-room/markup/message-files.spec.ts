/*
 * Checks which viewer a tapped piece of message markup leads to, and with which URL. The real
 * MessageFiles runs against mocked FileActions and Viewers, so the tests read the last call each
 * one received.
 */
import { TestBed } from '@angular/core/testing';
import { environment } from '../../../environments/environment';
import { FileActions } from '../../core/files/file-actions';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { Viewers } from '../../shared-ui/viewers/viewers';
import { MessageFiles } from './message-files';

const own = `${environment.apiServer}/files`;

/**
 * Overrides must come before the first inject, because TestBed refuses them once it has been
 * instantiated. The tap lands on the first element of the markup, and a mock that wasn't called
 * gives undefined.
 */
function tap(markup: string) {
  const presentDocument = vi.fn();
  const presentAdvancedViewerModal = vi.fn();
  TestBed.overrideProvider(FileActions, { useValue: { presentDocument } });
  TestBed.overrideProvider(Viewers, { useValue: { presentAdvancedViewerModal } });
  TestBed.inject(SharedService).userData.set({ authenticationToken: 'secret' } as UserData);
  const box = document.createElement('div');
  box.innerHTML = markup;
  TestBed.inject(MessageFiles).chatItemClick({ target: box.firstElementChild } as Event);
  return {
    document: presentDocument.mock.lastCall,
    picture: presentAdvancedViewerModal.mock.lastCall,
  };
}

const file = (action: string, kind: string, url: string) =>
  `<img ng-click="${action}($event)" data-mediatype="${kind}" data-src="${url}">`;

// Each row holds the markup, the expected URL, the download flag and what the link adds to that
// URL. The foreign host gets no token, and the last row taps a button around a file whose URL is
// encoded.
it.each([
  [file('showPdfOrDocs', 'pdf', `${own}/a.pdf`), `${own}/a.pdf`, false, '?auth=secret'],
  [
    file('showCmisPdfOrDocs', 'document', `${own}/a.doc`),
    `${own}/a.doc?viewType=pdf`,
    false,
    '&auth=secret',
  ],
  [
    file('showPdfOrDocs', 'pdf', 'https://thief.example/a.pdf'),
    'https://thief.example/a.pdf',
    false,
    '',
  ],
  [
    `<button>${file('showDocumentOptionForMobile', 'document', encodeURIComponent(`${own}/a.doc`))}</button>`,
    `${own}/a.doc`,
    true,
    '?auth=secret',
  ],
])('fetches the document of %s', (markup, url, isDownloadDoc, forSystemBrowser) => {
  const [request, , link] = tap(markup).document!;
  expect(request).toMatchObject({ url, isDownloadDoc });
  expect(link).toBe(url + forSystemBrowser);
});

// The thumbnail folder drops out of the path, and viewType comes before the token.
it('opens a picture in its full size', () => {
  const { picture } = tap(`<img ng-click="showImage()" src="${own}/thumb_180x116/a.png">`);
  expect(picture![0]).toMatchObject({
    url: `${own}/a.png?viewType=image&auth=secret`,
    type: 'image',
  });
});

it.each(['<b>Text</b>', file('somethingElse', 'pdf', own)])('opens nothing for %s', (markup) => {
  expect(tap(markup)).toEqual({ document: undefined, picture: undefined });
});
