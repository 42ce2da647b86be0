/*
 * Calls the home login and the PDF maker directly on a fresh Platform, without sending requests to
 * a server. Each case has its own world, so settings changed in one do not reach the next.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { Platform } from '../../platform';
import { uuidOf } from '../../world/user-record';
import { addForm } from '../forms/entries';
import { sendCode } from '../one-time-codes';
import { formPdf } from './form-pdf';
import { homeLogin } from './identity';
import { homeLink } from './mail-link';

describe('the home login', () => {
  // With period 30, the right date fails without a code. With -1, date and last name do without
  // one, but the date alone does not, nor does a list with an unknown field.
  it.each([
    ['30', 'DOB', { dob: '1953-07-23' }, true, true],
    ['30', 'DOB', { dob: '1953-07-23' }, false, false],
    ['30', 'DOB', { dob: '1953-07-24' }, true, false],
    ['-1', 'DOB', { dob: '1953-07-23' }, false, false],
    ['-1', 'DOB,LAST_NAME', { dob: '1953-07-23', lastname: 'whitney' }, false, true],
    ['-1', 'DOB,UNKNOWN', { dob: '1953-07-23', unknown: '' }, false, false],
  ])('with period %s, fields %s, %j and a code: %s', (period, fields, given, hasCode, isLetIn) => {
    const { world, sessions } = new Platform();
    const patient = world.person(131);
    world.tenant.config[ConfigKeys.magiclinkVerificationExpiryTime] = period;
    world.tenant.config[ConfigKeys.patientIdentityValidationFields] = fields;
    const { sessionId } = sendCode(world, patient);
    const reply = homeLogin(world, sessions, {
      ...given,
      ...(hasCode && { sessionId, otp: world.codes.get(sessionId)?.code }),
      userId: uuidOf(patient),
      notificationId: new URL(homeLink(world, patient)).searchParams.get('id'),
    });
    expect(reply).toMatchObject(isLetIn ? { userId: 131 } : { status: AppConstants.statusFailure });
  });
});

it("a form's PDF holds its answers", () => {
  const { world } = new Platform();
  const { content } = formPdf(world, addForm(world, { answers: { element_1: 'Tired (a bit)' } }));
  // Parentheses delimit text in a PDF, so those in an answer need a backslash. Latin-1 turns each
  // byte into one character, which makes the file searchable.
  expect(content.toString('latin1')).toContain('(Tired \\(a bit\\))');
});
