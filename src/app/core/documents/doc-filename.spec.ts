/*
 * Compares whole file names, time stamp included, which is possible because the clock is passed
 * in.
 */
import { setDocFilename } from './doc-filename';

/**
 * Months count from zero, so 2 is March and the rows expect 03-07-2026.
 */
const now = new Date(2026, 2, 7, 12);

describe('setDocFilename', () => {
  // With "Consent-" and no document, the part behind the hyphen is empty, and the double hyphen
  // this leaves shrinks to one. The "$&" row shows that a value goes in literally, and that a
  // placeholder inside it is not filled.
  it.each([
    ['{tagName}-{documentName}-{date}', 'x', 'plan.v2.pdf', 'Consent-plan.v2-03-07-2026'],
    ['{tagName}-{documentName}-{date}', 'Consent-', null, 'Consent-03-07-2026'],
    ['{documentName}', 'Consent-Pump-2', null, 'Pump'],
    ['{documentName}', 'Pump', null, 'Pump'],
    ['{ESI}-{lastName} {firstName}', 'x', null, 'Santos Maria'],
    ['{date} {date}', 'x', null, '03-07-2026 {date}'],
    ['{documentName} {date}', 'x', '$& {date}.pdf', '$& {date} 03-07-2026'],
    ['{documentName}', 'x', 'in/out\\2.pdf', 'in-out-2'],
  ])('fills "%s" from "%s" and %s', (fileSavingFormatText, text, document, expected) => {
    const request = {
      resultDocument: { displayText: { text, document }, type: { fileSavingFormatText } },
      typeName: 'Consent',
      associatePatient: { firstName: 'Maria', lastName: 'Santos' },
      esi: '',
    };
    expect(setDocFilename(request, now)).toBe(`${expected}-${now.getTime()}.pdf`);
  });
});
