import type { Area } from '../area';
import { fileAnswer } from '../server/file-answer';
import { Refusal } from '../server/route';
import { readablePatient } from '../world/patient-access';
import { pdfFile } from '../world/pdf';

/** The documents themselves, which links in messages and lists lead to. */
export const documentStore: Area = {
  routes: [
    {
      method: 'GET',
      server: 'files',
      endpoint: 'api/cmis/{id}.json',
      answer: ({ user, params }, { world }) => {
        const ofPatient = world.patientDocuments.find(({ id }) => id === Number(params['id']));
        const file = world.files.get(ofPatient?.storedName);
        if (file && readablePatient(world, user, ofPatient?.patientId)) {
          return fileAnswer(file, 'attachment');
        }
        const document = world.signatureRequests.find(({ id }) => id === Number(params['id']));
        if (!document?.userIds.includes(user.id)) {
          throw new Refusal(404, 'You have no such document.');
        }
        return fileAnswer(pdfFile(document.name), 'attachment');
      },
    },
  ],
};
