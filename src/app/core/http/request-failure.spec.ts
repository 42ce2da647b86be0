/*
 * Runs classifyFailure over a table of failed requests and compares what the caller gets, what the
 * user is shown and which activity is reported. `judge` turns each row into an HttpErrorResponse,
 * so no HTTP client or server takes part. The address and the skipErrorHandling flag pick the
 * branch, and the status and body decide the outcome within it. A separate test looks inside the
 * report, of which the table compares only the name.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { environment } from '../../../environments/environment';
import { ActivityNames } from '../constants/activity-names';
import { FailureOutcome, classifyFailure } from './request-failure';

const main = `${environment.apiBasePath}/v4/a.php`;
const core = `${environment.javaApiBase}/coreservice/api/a`;
/**
 * Recognised by its path alone, so the token in the query makes no difference. The core service
 * above is recognised by how its address begins.
 */
const visitLink = `${environment.visitScheduleRootApi}/verifyApplessVisitToken?token=a`;
const general = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
/**
 * The body of a failed download: an ArrayBuffer, which readRefusal insists on. One byte is made of
 * each UTF-16 unit, which equals UTF-8 only for ASCII, so the texts given here must stay within
 * it.
 */
const bytes = (answer: object) => {
  const text = JSON.stringify(answer);
  return Uint8Array.from(text, (character) => character.charCodeAt(0)).buffer;
};
/**
 * With a 422 the caller gets this whole; with a 500 the toast takes only the first message, "Too
 * long".
 */
const twoErrors = { data: { errors: [{ message: 'Too long' }, { message: 'Too late' }] } };

type Row = [
  what: string,
  request: { url: string; skipErrorHandling?: boolean },
  answer: { status: number; error?: unknown },
  outcome: { error: unknown; toast?: string; report?: string; sessionGone?: boolean },
];

/**
 * Both spaces after the comma belong to the text. The address goes into the pattern unescaped: its
 * dots match any character, and a `?` would not match itself, so the row of the visit link passes
 * only the endpoint's name.
 */
const code = (status: number, url: string) =>
  expect.stringMatching(new RegExp(`^Error Code: ${status},  Message: .*${url}`));

/**
 * The address is tested for the core service first, then the flag counts, then the visit link and
 * the activity log, and the main outcome takes the rest. A row must therefore miss the earlier
 * branches to reach its own.
 */
const rows: Row[] = [
  [
    'the core service explains itself',
    { url: core },
    {
      status: 400,
      error: { status: 400, customerMessages: ['Pick a date', 'Or two'], message: 'x' },
    },
    { error: 'Pick a date', toast: 'Pick a date' },
  ],
  [
    'the core service finds nothing',
    { url: core },
    { status: 404, error: { status: 404, customerMessages: ['None'], message: 'No user' } },
    { error: 'No user' },
  ],
  ['the core service refuses the token', { url: core }, { status: 401 }, { error: undefined }],
  [
    'no way to the core service',
    { url: core },
    { status: 0, error: new TypeError('Failed to fetch') },
    { error: code(0, core) },
  ],
  [
    'a visit link is refused',
    { url: visitLink },
    { status: 401, error: { message: 'Expired' } },
    { error: { message: 'Expired' } },
  ],
  [
    "a visit link can't be checked",
    { url: visitLink },
    { status: 500, error: { message: 'Internal Server Error' } },
    { error: code(500, 'verifyApplessVisitToken') },
  ],
  [
    'the caller handles errors itself',
    { url: main, skipErrorHandling: true },
    { status: 500, error: twoErrors },
    { error: twoErrors },
  ],
  [
    'the main API rejects fields',
    { url: main },
    { status: 422, error: twoErrors },
    { error: twoErrors, report: ActivityNames.apiException },
  ],
  [
    'the main API rejects something unnamed',
    { url: main },
    { status: 422, error: { data: { errors: [] } } },
    { error: code(422, main), toast: general, report: ActivityNames.apiException },
  ],
  [
    'the main API fails with a reason',
    { url: main },
    { status: 500, error: twoErrors },
    { error: code(500, main), toast: 'Too long', report: ActivityNames.apiException },
  ],
  [
    'the main API refuses a file with a reason',
    { url: main },
    { status: 500, error: bytes(twoErrors) },
    { error: code(500, main), toast: 'Too long', report: ActivityNames.apiException },
  ],
  [
    'a file server refuses a file',
    { url: environment.cmisApiBaseUrl },
    { status: 404, error: bytes({ message: 'No such file' }) },
    {
      error: code(404, environment.cmisApiBaseUrl),
      toast: 'No such file',
      report: ActivityNames.apiException,
    },
  ],
  [
    'the main API refuses the token, which alone ends no session',
    { url: main },
    { status: 401, error: 'Unauthorized' },
    { error: code(401, main), toast: general, report: ActivityNames.apiException },
  ],
  [
    'a GraphQL server fails',
    { url: environment.middlewareGraphQl },
    { status: 502, error: '<html>' },
    {
      error: code(502, environment.middlewareGraphQl),
      toast: general,
      report: ActivityNames.gqlException,
    },
  ],
  [
    'the browser fails before the request leaves',
    { url: main },
    { status: 0, error: new ErrorEvent('error', { message: 'Out of memory' }) },
    { error: 'Error: Out of memory', report: ActivityNames.wuiException },
  ],
  [
    'the activity log fails',
    { url: `${environment.apiBasePath}/v4/track-activity.php` },
    { status: 500, error: twoErrors },
    { error: expect.any(String), sessionGone: false },
  ],
  [
    'the activity log refuses the token',
    { url: `${environment.apiBasePath}/v4/track-activity.php` },
    { status: 401 },
    { error: expect.any(String), sessionGone: true },
  ],
];

function judge(url: string, answer: object, body: unknown = null, skipErrorHandling = false) {
  return classifyFailure(
    { url, body, skipErrorHandling },
    new HttpErrorResponse({ url, statusText: 'Failed', ...answer }),
  );
}

describe('classifyFailure', () => {
  it.each(rows)('%s', (_, { url, skipErrorHandling }, answer, outcome) => {
    const { report, ...rest }: FailureOutcome = judge(url, answer, null, skipErrorHandling);
    // toEqual takes an undefined property for a missing one, so a row that names no toast or
    // report demands that there is none. `sessionGone: false` is a value and has to be written
    // out.
    expect({ ...rest, report: report?.name }).toEqual(outcome);
  });

  it('reports the request, braces in it included', () => {
    // The body holds what looks like a placeholder for the status. It must reach the description
    // as it was written, not as "Dear 500".
    const { report } = judge(main, { status: 500 }, { text: 'Dear {status}' });
    expect(report?.type).toBe(ActivityNames.exceptionHandler);
    expect(report?.des).toContain(main);
    expect(report?.des).toContain('{"text":"Dear {status}"}');
  });
});
