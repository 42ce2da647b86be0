/*
 * Checks that lists still show their known entries when one of their records has lost its texts.
 * An init script wraps the page's fetch and puts such a record into the lists of JSON answers. The
 * test then walks through the routes as the scheduler, opens what has to be opened and looks for
 * the known text. Page errors are gathered over the whole walk and checked at the end.
 */
import type { Page } from '@playwright/test';
import { fillDemo } from '../../local-platform/demo';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { button } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { pick } from '../visit-editing/visit-page';

/** Old servers still list what was deleted, without its texts. Each list gets such a row in its middle. */
function addNamelessRows(): void {
  // Playwright sends this function to the page as source text, so all it uses must be declared
  // inside it. A constant of this module would not exist there.
  type Row = Record<string, unknown>;
  const isId = (key: string) => /id$|key$/i.test(key);
  const nameless = (row: Row): Row =>
    Object.fromEntries(
      Object.entries(row).map(([key, value]) => {
        // A new id keeps the added row from being a double of its neighbour: 12 becomes 900012,
        // and 'ab' becomes 'ab9'.
        if (isId(key))
          return [key, typeof value === 'number' ? value + 900_000 : `${String(value)}9`];
        return [key, typeof value === 'string' ? null : value];
      }),
    );
  const withNameless = (value: unknown): unknown => {
    if (!value || typeof value !== 'object') return value;
    if (!Array.isArray(value)) {
      return Object.fromEntries(
        Object.entries(value).map(([key, one]) => [key, withNameless(one)]),
      );
    }
    // Inner lists are done first, so the copied row already carries its own lists with their added
    // rows.
    const rows = value.map(withNameless) as Row[];
    // Of three rows the second, at index 1, is copied and the copy goes in before it. A single row
    // gets its copy in front. An empty list, or one whose middle entry has no id, stays as it is.
    const middle = Math.floor(rows.length / 2);
    const row = rows[middle];
    if (!row || typeof row !== 'object' || !Object.keys(row).some(isId)) return rows;
    return rows.toSpliced(middle, 0, nameless(row));
  };
  const { fetch } = window;
  window.fetch = async (...request) => {
    const response = await fetch(...request);
    const isList = response.headers.get('Content-Type')?.includes('json');
    if (!isList || /session|config|assets/i.test(response.url)) return response;
    const { status, headers } = response;
    // A body can be read only once, so the changed data needs a new response with the old status
    // and headers.
    return new Response(JSON.stringify(withNameless(await response.json())), { status, headers });
  };
}

const lists: [path: string, known: string, open?: (page: Page) => Promise<unknown>][] = [
  ['/message-center/messages/active', 'Rosa Delgado'],
  [
    '/message-center/messages/active/chat/{room}',
    'Ann Lee',
    (page) => button(page, /^Participants/).click(),
  ],
  [
    '/message-center/send-bulk-messages/masked',
    'Alternate Contact',
    (page) => page.locator('#choose-recipient').click(),
  ],
  ['/form-center/send-forms', 'Weekly symptom check'],
  ['/form-center/pending-forms', 'Supply count'],
  ['/document-center/request-signature', 'Consent to treatment'],
  ['/document-center/pending-documents', 'Consent to home infusion'],
  [
    '/schedule-center/visits/create-visit',
    'Maria Santos',
    (page) => pick(page, 'Patient', 'Maria Santos'),
  ],
  ['/schedule-center/manage', 'Tom Okafor: Available'],
  ['/patient-activity/listing', 'Beatrice Adler'],
  ['/user/search-patients/santos', 'Maria Santos'],
  ['/delivery-center/pending-delivery', 'LF-4130'],
  ['/education-center/materials', 'Flushing your line'],
];

test('one record without a name hides no other', async ({ page, platform }) => {
  test.slow();
  fillDemo(platform);
  const memberIds = [platform.account('scheduler').id, platform.account('nurse').id];
  const room = addRoom(platform.world, { memberIds });
  const problems: string[] = [];
  page.on('pageerror', ({ message }) => problems.push(message));
  await page.addInitScript(addNamelessRows);
  await openSignedIn(page, platform, 'scheduler');
  for (const [path, known, open] of lists) {
    await page.goto(path.replace('{room}', String(room.id)));
    await open?.(page);
    // A soft check lets the walk go on after a failure, and the path as its message tells which
    // page it was.
    await expect.soft(page.getByText(known).first(), path).toBeVisible();
  }
  expect(problems).toEqual([]);
});
