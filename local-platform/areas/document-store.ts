import type { Area } from '../area';
import { fileAnswer } from '../server/file-answer';
import { Refusal } from '../server/route';
import { pdfFile } from '../world/pdf';

/** The documents themselves, which links in messages and lists lead to. */
export const documentStore: Area = {
  routes: [
    {
      method: 'GET',
      server: 'files',
      endpoint: 'api/cmis/{id}.json',
      answer: ({ user, params }, { world }) => {
        const document = world.signatureRequests.find(({ id }) => id === Number(params['id']));
        if (!document?.userIds.includes(user.id)) {
          throw new Refusal(404, 'You have no such document.');
        }
        return fileAnswer(pdfFile(document.name), 'attachment');
      },
    },
  ],
};
