/*
 * Pins down which rule wins when the server's wish, the remember period, the identity fields and
 * the device's memory disagree. Each row pairs a link and its settings with a remembered identity
 * and period, and names the step that must come out. The user in the settings is "me", so any
 * other identity is a stranger. The last tests cover how field values are sent and which dates are
 * refused.
 */
import type { ApplessConfiguration } from '../link/link.records';
import { identityFieldsRequest, isoDay } from './identity-fields';
import { decideIdentityStep } from './identity-step';

describe('decideIdentityStep', () => {
  const form = { kind: 'token', flow: 'forms' } as const;
  const home = { kind: 'notification', flow: 'home' } as const;
  const consent = { kind: 'token', flow: 'user-consent' } as const;
  // Switches on validation and the home login together. The home flag counts only for a
  // notification link, so with a remembered user the same settings give "fields" for the form and
  // "homeRemembered" for the home link.
  const asks = (fields: string) => ({
    enablePatientIdentityValidation: '1',
    enableAppLessHome: '1',
    patientIdentityValidationFields: fields,
  });
  // The period is compared as text with the remembered one, so a change from 30 to 7 asks again.
  const days = (period: string) => ({ magicLinkVerificationExpiryTime: period });

  // After the name, link and settings come the remembered identity, the remembered period and the
  // expected step. A period of null means that none was kept, which differs from a blank one:
  // blank matches blank settings.
  it.each<
    [
      string,
      typeof form | typeof home | typeof consent,
      ApplessConfiguration,
      string,
      string | null,
      string,
    ]
  >([
    ['a first visit', form, days('30'), '', null, 'code'],
    ['a remembered one', form, days('30'), 'me', '30', 'remembered'],
    ['a blank period', form, {}, 'me', '', 'remembered'],
    ['somebody else remembered', form, days('30'), 'other', '30', 'code'],
    ['a changed period', form, days('7'), 'me', '30', 'code'],
    ['a period of 0', form, days('0'), 'me', '0', 'code'],
    ['remembered, with fields', form, { ...days('30'), ...asks('DOB') }, 'me', '30', 'fields'],
    ['a remembered home', home, { ...days('30'), ...asks('DOB') }, 'me', '30', 'homeRemembered'],
    ['no check wanted', form, days('-1'), '', null, 'automatic'],
    ['no check wanted, one field', form, { ...days('-1'), ...asks('DOB') }, '', null, 'code'],
    [
      'no check wanted, two fields',
      home,
      { ...days('-1'), ...asks('DOB, LAST_NAME') },
      '',
      null,
      'fields',
    ],
    ['a consent', consent, days('30'), '', null, 'consent'],
  ])('%s', (_name, link, settings, identity, period, step) => {
    // With the period "-1" the number of fields decides: none lets the user in, exactly one leads
    // to a code, and two are asked as fields.
    expect(decideIdentityStep(link, { userId: 'me', ...settings }, { identity, period }).step).toBe(
      step,
    );
  });
});

it('asks for the code that the server wants, whatever the settings and this device say', () => {
  const settings = { userId: 'me', magicLinkVerificationExpiryTime: '-1' };
  // Identity and period both match the settings, so only the server's flag can lead to a code.
  const remembered = { identity: 'me', period: '-1' };
  const stepWhen = (isCodeRequired: boolean) =>
    decideIdentityStep({ kind: 'token', flow: 'visit-view' }, settings, remembered, isCodeRequired)
      .step;
  expect([stepWhen(false), stepWhen(true)]).toEqual(['automatic', 'code']);
});

describe('identity fields', () => {
  it('go out under plain names, the date as an ISO day', () => {
    const values = { DOB: '07/04/1990', LAST_NAME: "O'Neil" };
    expect(identityFieldsRequest(['DOB', 'LAST_NAME'], values)).toEqual({
      dob: '1990-07-04',
      lastname: "O'Neil",
    });
  });

  // In turn: no such month, a day that February never has, February 29 outside a leap year, and a
  // year one digit short.
  it.each(['13/45/2000', '02/30/2000', '02/29/2001', '07/04/199'])('refuse the date %s', (text) => {
    expect(isoDay(text)).toBeUndefined();
  });
});
