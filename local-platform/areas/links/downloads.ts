/*
 * Hands out finished forms and signed documents as PDF files, and lists the ones a user can fetch.
 * The holder of a link gets a file in two steps: downloadDetails answers with a short-lived signed
 * token, and an open GET route later trades that token for the file. A user with a session can get
 * such a token for a form, but receives a document directly. Both lists end in the same routine,
 * which applies the time window, the order and the row limit.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { signatureStatus } from '../../../src/app/core/constants/signature-status';
import { fileAnswer } from '../../server/file-answer';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { dayText, daysAgo } from '../../world/clock';
import type { LinkClaims } from '../../world/link-tokens';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { pdfUrlOf } from '../documents/document-files';
import { patientOf, pdfOf, requireRequest, storedNameOf, worklistOf } from '../documents/requests';
import { nameOfForm, type FormEntry } from '../forms/entries';
import { formPdf } from './form-pdf';

/**
 * Also names the flow inside a file token: 'form' becomes 'form-file', and fileRoute asks for the
 * same name when it reads the token back.
 */
type Source = 'form' | 'document';

interface FileClaims extends Pick<LinkClaims, 'userId' | 'itemId'> {
  /** Of the link that handed the token out; it opens nothing until that check is passed. */
  checkId?: unknown;
}

const fileTokenSeconds = 15 * 60;

/**
 * Undefined unless the form is submitted and not cancelled, or the document is signed. It runs
 * when a token is made and again when it is used, so a form cancelled in between is no longer
 * served. Ids are compared with ===, so the text '42' does not find item 42.
 */
function fileOf(world: World, source: Source, itemId: unknown) {
  if (source === 'form') {
    const form = world.forms.find(({ id }) => id === itemId);
    return form?.submittedAt && !form.cancellation ? formPdf(world, form) : undefined;
  }
  const request = world.signatureRequests.find(({ id }) => id === itemId);
  return request?.signedOn ? pdfOf(world, request) : undefined;
}

function fileToken(world: World, source: Source, { userId, itemId, checkId }: FileClaims): string {
  return world.linkTokens.sign(
    { flow: `${source}-file`, userId, itemId, checkId },
    fileTokenSeconds,
  );
}

/**
 * Gives no token when the item has no file to offer. The claims of the link are passed on whole,
 * so that its checkId ends up in the file token.
 */
export function downloadDetails(world: World, claims: LinkClaims) {
  const source = claims['source'] as Source;
  const file = fileOf(world, source, claims.itemId);
  return (
    file && {
      sourceId: AppConstants.sourceId[source],
      fileToken: fileToken(world, source, claims),
      completedFileName: file.fileName,
    }
  );
}

function fileRoute(endpoint: string, source: Source): Route {
  return {
    method: 'GET',
    endpoint,
    open: true,
    answer: ({ query }, { world }) => {
      const { claims } = world.linkTokens.read(
        query['applessFileToken'] ?? query['filetoken'],
        `${source}-file`,
      );
      // Refuses while the check named in the token is still waiting. A token from
      // generateStructuredFormDataPdf names no check, as it was made for the user of a session.
      const isChecked = claims && !world.linkSessions.get(String(claims['checkId']))?.isWaiting;
      const file = isChecked && fileOf(world, source, claims.itemId);
      // These servers refuse inside a successful answer.
      return file
        ? fileAnswer(file, 'attachment')
        : { status: AppConstants.statusFailure, message: 'There is no such file.' };
    },
  };
}

/**
 * Senders, recipients and copy recipients count. Being the patient a form is about (patientId) is
 * not enough by itself.
 */
function submittedForms(world: World, { id }: Person): FormEntry[] {
  return world.forms.filter(
    (form) =>
      form.submittedAt &&
      !form.cancellation &&
      [form.senderId, form.recipientId, ...form.copyRecipientIds].includes(id),
  );
}

/** The newest of the last 30 days, within the days that were asked for. */
function recent<Row>(rows: Row[], timeOf: (row: Row) => number, body: unknown) {
  const { startDate, endDate, rowsPerPage } = fieldsOf(body);
  // Days are compared as text, which follows the calendar only while both sides are written year
  // first.
  const isAskedFor = (day: string) =>
    (!startDate || day >= String(startDate)) && (!endDate || day <= String(endDate));
  // Cuts last, after filtering and sorting: with 35 matching rows and rowsPerPage 20, the newest
  // 20 remain. A missing, zero or non-numeric limit becomes undefined, and slice then keeps all
  // rows.
  const content = rows
    .filter((row) => timeOf(row) >= daysAgo(30) && isAskedFor(dayText(timeOf(row))))
    .sort((a, b) => timeOf(b) - timeOf(a))
    .slice(0, Number(rowsPerPage) || undefined);
  return { content };
}

function nameOfPatient(world: World, id: number | undefined): string {
  return id ? displayName(world.person(id)) : '';
}

export const downloadRoutes: Route[] = [
  fileRoute(ApiEndpoints.formDownload, 'form'),
  fileRoute(ApiEndpoints.documentDownload, 'document'),
  {
    method: 'POST',
    endpoint: ApiEndpoints.generateStructuredFormDataPdf,
    answer: ({ user, body }, { world }) => {
      const { formId, submissionId } = fieldsOf(body);
      // Both ids have to match, and the search covers only this user's own forms. The answer is a
      // token for the form download route, not the file.
      const form = submittedForms(world, user).find(
        (one) => one.formId === Number(formId) && one.submissionId === Number(submissionId),
      );
      if (!form) throw new Refusal(404, 'We have no such form.');
      return fileToken(world, 'form', { userId: user.id, itemId: form.id });
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.downloadDocumentPdf,
    answer: ({ user, body }, { world }) => {
      const { fileShareId, activityName, accessCodeSentMedium } = fieldsOf(body);
      // The request id is the number at the end of the stored name: 'consent-42.pdf' gives '42'.
      // The lookup stands before the push, so a download that it refuses leaves no history entry.
      const request = requireRequest(world, /-(\d+)\.pdf$/.exec(String(fileShareId))?.[1], user);
      world.documentHistory.push({
        documentId: request.id,
        userId: user.id,
        activityName,
        accessCodeSentMedium,
      });
      return fileAnswer(pdfOf(world, request), 'attachment');
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.getDownloadForms,
    answer: ({ user, body }, { world }) => {
      const rows = submittedForms(world, user).map((form) => ({
        formId: form.formId,
        formSubmissionId: form.submissionId,
        sentId: form.id,
        formName: nameOfForm(world, form),
        sender: displayName(world.person(form.senderId)),
        patientId: form.patientId,
        patientName: nameOfPatient(world, form.patientId),
        submittedDate: form.submittedAt ?? 0,
      }));
      return recent(rows, (row) => row.submittedDate, body);
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.getDownloadDocuments,
    answer: ({ user, body }, { world }) => {
      // Lists the requests that count as signed for this particular user. Their date is the day of
      // creation, so one created 40 days ago and signed yesterday is outside the window.
      const rows = world.signatureRequests
        .filter((one) => worklistOf(world, one, user) === signatureStatus.signatureSignedStatus)
        .map((request) => ({
          documentId: request.id,
          documentName: request.name,
          fileshareId: storedNameOf(request),
          downloadUrl: pdfUrlOf(world, request),
          sender: displayName(world.person(request.ownerId)),
          senderUserId: request.ownerId,
          senderTenant: world.tenant.id,
          patientName: nameOfPatient(world, patientOf(request)),
          sentDate: request.createdOn,
        }));
      return recent(rows, (row) => row.sentDate, body);
    },
  },
];
