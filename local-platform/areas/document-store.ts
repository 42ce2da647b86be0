/*
 * Sends a document as an attachment, whichever of two kinds the id in the path belongs to: a file
 * stored for a patient, or a signature request, for which a PDF is made.
 */
import type { Area } from '../area';
import { fileAnswer } from '../server/file-answer';
import { readablePatient } from '../world/patient-access';
import { pdfOf, requireRequest } from './documents/requests';

/** The documents themselves, which links in messages and lists lead to. */
export const documentStore: Area = {
  routes: [
    {
      method: 'GET',
      server: 'files',
      endpoint: 'api/cmis/{id}.json',
      answer: ({ user, params }, { world }) => {
        // A patient's file goes out only if it is stored and the user may read that patient.
        // Otherwise the id is tried as a signature request, and `requireRequest` decides about
        // access.
        const ofPatient = world.patientDocuments.find(({ id }) => id === Number(params['id']));
        const file = world.files.get(ofPatient?.storedName);
        if (file && readablePatient(world, user, ofPatient?.patientId)) {
          return fileAnswer(file, 'attachment');
        }
        return fileAnswer(pdfOf(world, requireRequest(world, params['id'], user)), 'attachment');
      },
    },
  ],
};
