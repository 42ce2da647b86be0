import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { fileAnswer } from '../../server/file-answer';
import { Refusal, type Call } from '../../server/route';

const folder = `${ServerPaths.writableFilePath}feedback-widget/`;
const allowedName = /\.(pdf|docx?|jpe?g|png)$/i;
/** The upload comes without a token, so its file is nobody's. */
const nobody = 0;

interface NotifyBody {
  message?: { subject?: string; text?: string; to?: { email?: string }[] }[];
}

function upload({ files: [file] }: Call, { world }: Platform) {
  const isAllowed =
    file && allowedName.test(file.name) && file.bytes.length <= AppConstants.maxFileUploadSize;
  if (!isAllowed) return { status: 0 };
  const { name } = world.files.put({
    fileName: file.name,
    contentType: 'application/octet-stream',
    content: file.bytes,
    ownerId: nobody,
  });
  return { status: AppConstants.statusSuccess, url: world.links.to('api', folder + name) };
}

function notify({ body }: Call, { world }: Platform) {
  const [{ subject = '', text = '', to = [] } = {}] = (body as NotifyBody | null)?.message ?? [];
  const recipients = to.flatMap(({ email }) => email || []);
  if (!text || recipients.length === 0)
    throw new Refusal(400, 'A mail needs a text and a recipient.');
  recipients.forEach((email) => world.mailbox.htmlEmail(email, subject, text));
  return { status: AppConstants.statusSuccess };
}

/** Mail to the support team. */
export const feedback: Area = {
  routes: [
    { method: 'POST', endpoint: ApiEndpoints.fileUpload, open: true, answer: upload },
    {
      method: 'POST',
      server: 'hooks',
      prefix: '/hook/web/',
      endpoint: ApiEndpoints.notify,
      answer: notify,
    },
    {
      method: 'GET',
      prefix: folder,
      endpoint: '{name}',
      open: true,
      answer({ params }, { world }) {
        const file = world.files.get(params['name']);
        if (file?.ownerId !== nobody) throw new Refusal(404, 'There is no such attachment.');
        return fileAnswer(file, 'attachment');
      },
    },
  ],
};
