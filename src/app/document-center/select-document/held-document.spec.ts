/*
 * Checks how long a typed document name lasts: it survives while picked files are added and
 * removed, and gives way to the file's own name once it is emptied or no file is left.
 */
import { TestBed } from '@angular/core/testing';
import { FileIntake } from '../files/file-intake';
import { HeldDocument } from './held-document';
import { RequestDraft } from './request-draft';

const file = (name: string) => new File([], name);

it('keeps a typed name while files come and go, but not for another document', () => {
  const documentType = { name: 'Memo', fileNameFormatText: '{documentName}' };
  // Hands back a copy, because loadDocument reverses the accepted array in place.
  const intake = { accept: (files: File[]) => [...files], refuses: () => false };
  TestBed.configureTestingModule({
    providers: [
      HeldDocument,
      {
        provide: RequestDraft,
        useValue: { documentType: { ...documentType, allowFileNameEditing: true } },
      },
      { provide: FileIntake, useValue: { ...intake, allowedFileTypes: () => ['pdf'] } },
    ],
  });
  const held = TestBed.inject(HeldDocument);
  held.loadDocument([file('scan 1.pdf')]);
  held.changeFileName('Pump loan');
  held.loadDocument([file('scan 2.pdf')]);
  // Newer files come first, so index 1 is 'scan 1.pdf'.
  held.removeGalleryFile(held.galleryFile()[1]);
  expect(held.documentDisplayText()).toBe('Pump loan');
  held.changeFileName('');
  held.loadDocument([file('scan 3.pdf')]);
  expect(held.documentDisplayText()).toBe('scan 3');

  held.changeFileName('Pump loan');
  held.removeGalleryFile(held.galleryFile()[0]);
  // This removal leaves no document at all, which drops 'Pump loan' before 'card.pdf' arrives.
  held.removeGalleryFile(held.galleryFile()[0]);
  held.loadDocument([file('card.pdf')]);
  expect(held.documentDisplayText()).toBe('card');
});
