/*
 * Takes the feedback form's attachment and its mail, and serves the attachment and the clinic's
 * logo to whoever opens that mail. An upload is stored under the owner `nobody` and answered with
 * an address in `folder`; the download route accepts only files with that owner, which keeps the
 * rest of the store out of reach. `notify` puts the message into the world's mailbox.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { fileAnswer } from '../../server/file-answer';
import { escapeMarkup } from '../../server/choice-page';
import { Answer, Refusal, type Call } from '../../server/route';

const folder = `${ServerPaths.writableFilePath}feedback-widget/`;
/**
 * Looks only at the ending, in either case: `scan.JPEG` passes, `scan.pdf.exe` does not.
 */
const allowedName = /\.(pdf|docx?|jpe?g|png)$/i;
/** The upload comes without a token, so its file is nobody's. */
const nobody = 0;

interface NotifyBody {
  message?: { subject?: string; text?: string; to?: { email?: string }[] }[];
}

function upload({ files: [file] }: Call, { world }: Platform) {
  const isAllowed =
    file && allowedName.test(file.name) && file.bytes.length <= AppConstants.maxFileUploadSize;
  // A file that is missing, too big or of another kind is answered with status 0, not with a
  // `Refusal`, so the caller has to read the body to notice.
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
  // The defaults let a null body, a missing message and an empty list all end in the refusal
  // below. Only the first message is read.
  const [{ subject = '', text = '', to = [] } = {}] = (body as NotifyBody | null)?.message ?? [];
  // An empty array adds nothing in `flatMap`, so recipients without an address drop out.
  const recipients = to.flatMap(({ email }) => email || []);
  if (!text || recipients.length === 0) {
    throw new Refusal(400, 'A mail needs a text and a recipient.');
  }
  recipients.forEach((email) => world.mailbox.htmlEmail(email, subject, text));
  return { status: AppConstants.statusSuccess };
}

/** What a mail in the clinic's own look shows at its top. */
function logo(_call: Call, { world }: Platform): Answer {
  // The name becomes part of the markup, so a character such as `&` would break the picture
  // unescaped.
  const picture =
    '<svg xmlns="http://www.w3.org/2000/svg" width="320" height="48">' +
    `<text y="32" font-family="Arial" font-size="24">${escapeMarkup(world.tenant.name)}</text></svg>`;
  return new Answer(200, picture, { 'Content-Type': 'image/svg+xml' });
}

/** Mail to the support team. */
export const feedback: Area = {
  seed({ tenant: { config } }) {
    config['message_for_clinical_services_in_patient_feedback'] =
      'This form is for questions about the app. For anything about your therapy, write to your ' +
      'care team or call the nurse on call. In an emergency, call 911.';
    config['message_for_clinical_services_in_feedback_form'] =
      "This form goes to the app's support team. Please leave out the details of patients.";
  },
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
        // One comparison covers both cases: an unknown name gives undefined, which differs from 0
        // as much as another owner's id does.
        if (file?.ownerId !== nobody) throw new Refusal(404, 'There is no such attachment.');
        return fileAnswer(file, 'attachment');
      },
    },
    {
      method: 'GET',
      prefix: '/{clinic}/vorabel/',
      endpoint: 'site-logos/{name}',
      open: true,
      answer: logo,
    },
    {
      method: 'GET',
      server: 'files',
      endpoint: 'a/{tenantId}/img/account-logo-on-white-bg.png',
      open: true,
      answer: logo,
    },
  ],
};
