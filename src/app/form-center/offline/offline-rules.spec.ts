/*
 * Checks how messages from a downloaded page are read, and whose details and site are stored with
 * a form.
 */
import { readOfflineMessage, urlEncodedStringToJson } from './offline-message';
import { addedPatientRow, offlineTemplate, recipientIdOf } from './offline-records';

describe('offline forms', () => {
  it('reads a message that comes as a text', () => {
    // One key has plain brackets and the other encoded ones; both must end up in the same record.
    const text = 'formData[0][id]=a&formData%5B0%5D%5Bvalue%5D=two+words&manualSave=1';
    expect(readOfflineMessage(text)).toEqual({
      formData: [{ id: 'a', value: 'two words' }],
      eSignatureLogs: '',
      manualSave: true,
      formLoaded: false,
      hasNewInput: false,
    });
    // The third value has to extend the list, not nest the first two in a list of their own.
    expect(urlEncodedStringToJson('a[b]=1&a[b]=2&a[b]=3')).toEqual({ a: { b: ['1', '2', '3'] } });
  });

  it.each([
    '__proto__[isAdmin]=1',
    'constructor[prototype][isAdmin]=1',
    'a=1&a=2&a[__proto__][isAdmin]=1',
  ])('keeps %s out of other objects', (text) => {
    urlEncodedStringToJson(text);
    // An empty array inherits from both Array.prototype and Object.prototype, so a key written to
    // either would show up here.
    expect('isAdmin' in []).toBe(false);
  });

  it("stores a caregiver's row under the patient, at the admission's site", () => {
    // The row holds two people and a site: Ida must win over Tom, and Millbrook over Eastgate.
    const row = {
      role: 'Caregiver',
      userId: 71,
      firstname: 'Tom',
      caregiver_userid: 62,
      c_fname: 'Ida',
      sitename: 'Eastgate',
    };
    const recipient = {
      id: recipientIdOf(row),
      row,
      admission: { admissionId: 'adm-1', admissionSiteName: 'Millbrook' },
    };
    expect(offlineTemplate('Note', '', recipient)).toMatchObject({
      id: '62',
      firstName: 'Ida',
      site: 'Millbrook',
      admissionId: 'adm-1',
    });
  });

  it('stores a patient who was created on the way, at their site', () => {
    // The site's id is a text here and a number in the list, so the two must be compared as texts.
    const created = { userid: 9, firstname: 'Ida', lastname: 'Lund', mrn: 'M-9', siteIds: '7' };
    const row = addedPatientRow(
      { userid: 9, displayname: 'Ida Lund', createdPatientDetails: created },
      [{ id: 7, name: 'Northgate' }],
    );
    expect(row.siteId).toBe('7');
    expect(offlineTemplate('Note', '', { id: recipientIdOf(row), row })).toMatchObject({
      id: '9',
      firstName: 'Ida',
      lastName: 'Lund',
      mrn: 'M-9',
      site: 'Northgate',
    });
  });
});
