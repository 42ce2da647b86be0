/*
 * Shows that a picked file leaves the list only when it was put into an upload and a stored file
 * with its displayed name and size exists.
 */
import { TestBed } from '@angular/core/testing';
import { AppConstants } from '../../../core/constants/app-constants';
import { VisitAttachments, uploadFor } from './visit-attachments';

it('drops a picked file that was sent and has arrived, but none that was corrected since', () => {
  TestBed.configureTestingModule({ providers: [VisitAttachments] });
  const attachments = TestBed.inject(VisitAttachments);
  const pick = (text: string) => attachments.selectFile([new File([text], 'order.pdf')]);
  const prefix = '_'.repeat(AppConstants.uploadedVisitFileNameDefaultSubstringLength);
  const stored = [{ name: `${prefix}order.pdf`, size: 5, file_path: '' }];

  pick('10 mg');
  uploadFor('7', attachments.pending());
  const [sent] = attachments.visitFiles();
  attachments.removeFile(sent);
  // Both texts are five bytes long, so name and size alone would take the correction for the file
  // already stored.
  pick('20 mg');
  attachments.setStored(stored);
  expect(attachments.visitFiles()).toHaveLength(1);

  uploadFor('7', attachments.pending());
  attachments.setStored(stored);
  expect(attachments.visitFiles()).toEqual([]);
});
