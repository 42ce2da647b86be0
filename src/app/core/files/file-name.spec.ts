/*
 * Feeds `chooseFileName` with headers and links and checks which name wins and how it is cleaned.
 * The headers come first, the link stands in when they give nothing usable, and a fixed name comes
 * last.
 */
import { FileSource } from '../constants/app-constants';
import { chooseFileName } from './file-name';

/**
 * Cut at ".json", this gives "Wound care.pdf". The slashes in the query would otherwise make "b"
 * the last segment.
 */
const store = 'https://files.test/api/cmis/42/Wound%20care.json?type=pdf&path=/a/b';
/**
 * The prefix has 3 × 16 = 48 characters, and what follows it is the name.
 */
const attachment = `https://visits.test/uploads/${'0123456789abcdef'.repeat(3)}notes.pdf`;

function nameBy(disposition: string | null, contentType: string | null = null): string {
  return chooseFileName({ url: store, source: FileSource.CMIS, disposition, contentType });
}

// An expected "Wound care.pdf" means that the header gave nothing usable: ".." is cleaned to
// nothing, so the link's name is taken.
it.each([
  ["attachment; filename*=UTF-8''Plan%20A.pdf", 'Plan A.pdf'],
  [
    `attachment; filename="Plan.pdf"; filename*=utf-8''Pflegepl%C3%A4ne.pdf; size=3`,
    'Pflegepläne.pdf',
  ],
  ["attachment; filename*=ISO-8859-1''caf%E9.pdf", 'café.pdf'],
  ["attachment; filename*=UTF-8''100%.pdf", '100%.pdf'],
  ['attachment; filename="report.pdf"', 'report.pdf'],
  ["attachment; filename='report.pdf'", 'report.pdf'],
  ['attachment; filename = report.pdf ', 'report.pdf'],
  ['attachment; filename="May; June \\"final\\".pdf"', 'May; June _final_.pdf'],
  ['attachment; filename="Plan%20A.pdf"', 'Plan A.pdf'],
  ['attachment; filename="100% sure.pdf"', '100% sure.pdf'],
  ['attachment; filename="PflegeplÃ¤ne.pdf"', 'Pflegepläne.pdf'],
  ['attachment; filename="Visit@call--7731.pdf"', 'Visit.pdf'],
  // Names that would leave their folder, or name none.
  ['attachment; filename="../../databases/offline.db"', 'offline.db'],
  ["attachment; filename*=UTF-8''..%2F..%5Csecret.pdf", 'secret.pdf'],
  ['attachment; filename=".."', 'Wound care.pdf'],
  ['attachment; filename=""', 'Wound care.pdf'],
  ['inline', 'Wound care.pdf'],
  [null, 'Wound care.pdf'],
])('reads the name in %s', (disposition, expected) => {
  expect(nameBy(disposition)).toBe(expected);
});

it('looks at the content type where the disposition names nothing', () => {
  expect(nameBy('inline', 'application/pdf; name="scan.pdf"')).toBe('scan.pdf');
});

it('names a visit attachment after its link, whatever the headers say', () => {
  const disposition = 'attachment; filename="other.pdf"';
  const source = FileSource.SCHEDULE_CENTER;
  expect(chooseFileName({ url: attachment, source, disposition, contentType: null })).toBe(
    'notes.pdf',
  );
});

it('always finds a name', () => {
  // The address ends in a slash, so its last segment is empty too.
  const url = 'https://files.test/';
  expect(chooseFileName({ url, disposition: null, contentType: null })).toBe('document.pdf');
});
