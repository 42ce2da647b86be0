/*
 * Checks what partnerContext makes of a launch query alone: each case pairs a query with the
 * fields expected from it.
 */
import { partnerContext } from './partner-context-rules';

describe('partnerContext', () => {
  it.each([
    [
      { type: 'Forms', formId: '5' },
      { type: 2, formId: '5' },
    ],
    [
      { type: 'FORMS', formId: '5' },
      { type: 2, formId: '5' },
    ],
    [
      { type: 'documentcategories', documentCategoryId: '4' },
      { type: 1, documentCategoryId: '4' },
    ],
    [{ callbackUrl: 'https://partner.test/a' }, { callbackUrl: 'https://partner.test/a' }],
    [{ callbackUrl: ' ' }, { callbackUrl: false }],
    [{ callbackUrl: 'javascript:alert(1)' }, { callbackUrl: false }],
    [{ externalDocumentId: 'null' }, { externalDocumentId: '' }],
  ])('reads %j', (launch, expected) => {
    // The reply is empty, so the patient's fields come out undefined; toMatchObject compares the
    // listed fields only.
    expect(partnerContext(launch, {})).toMatchObject(expected);
  });
});
