/*
 * Checks the feedback mail from the settings of clinic and site through to the finished HTML, and
 * the rules of the form beside it. Most mail tests go through mailOf, which builds a mail for a
 * made-up user and parses its text, so that they look at elements and rows instead of comparing
 * strings. The recipients are tested apart from the mail, with a small deployment record in place
 * of the real environment.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { UserData } from '../../core/state/user-data';
import { Feedback, emptyFeedback, fileProblem, isComplete } from './feedback-form';
import { notifyMessage } from './feedback-mail';
import { recipientsOf, widgetBrandingValues } from './widget-branding';

type Settings = Record<string, string>;

const { supportWidgetColorCode: color, recipientEmailForSupportWidget: recipients } = ConfigKeys;
const branded = { [ConfigKeys.enableSupportWidgetBranding]: '1' };
/**
 * The number is filled in though the default contact method stands, so a test can switch to
 * 'Phone' alone and have a complete form.
 */
const feedback = {
  ...emptyFeedback,
  feedbackSubject: 'Pump',
  feedbackDescription: 'It beeps',
  contactNumber: '0123',
};

/**
 * Merges the given parts over a staff member with no sites and no settings, and derives the
 * branding from that same user, as the sender does. The list of recipients stays empty, because
 * notifyMessage only passes it on.
 */
function mailOf(own: Partial<UserData>, typed: Partial<Feedback> = {}, fileName = '') {
  const user = {
    ...{ group: String(AppConstants.staffGroupId), displayName: 'Ann', mySites: [] },
    ...{ tenantId: 5, tenantName: 'Clinic', config: {} },
    ...own,
  } as UserData;
  const [mail] = notifyMessage({ ...feedback, ...typed }, [], fileName, {
    user,
    branding: widgetBrandingValues(user),
    teamName: 'Team',
    platformValue: 'web',
    pageUrl: 'https://app.test/support',
    // Translations come back as their keys, which keeps the tests free of the wording.
    translate: (key) => key,
  }).message;
  // Only the rows of the inner table match two nested tables. They are keyed by label and keep the
  // markup of the value cell, so a test can see line breaks and escaped characters.
  const page = new DOMParser().parseFromString(mail.text, 'text/html');
  const rows = [...page.querySelectorAll<HTMLTableRowElement>('table table tr')].map(
    ({ cells }) => [cells[0].textContent, cells[1].innerHTML],
  );
  return { mail, page, rows: Object.fromEntries(rows) as Settings };
}

// The third case splits into four parts, of which the two empty ones are dropped and the others
// keep their order. A lone ';' is not blank, so it doesn't fall back to the support address and
// leaves nobody. The site's address counts only when the site itself is branded.
it.each<[Settings, Settings, string, string[]]>([
  [{}, {}, 'Local', ['test@x']],
  [{ [recipients]: ' ' }, {}, AppConstants.production, ['live@x']],
  [{ [recipients]: ' b@x ; a@x;;' }, {}, 'Local', ['b@x', 'a@x']],
  [{ [recipients]: ' ; ' }, {}, 'Local', []],
  [{ [recipients]: 'clinic@x' }, { [recipients]: 'site@x' }, 'Local', ['clinic@x']],
  [{ [recipients]: 'clinic@x' }, { ...branded, [recipients]: 'site@x' }, 'Local', ['site@x']],
  [{ [recipients]: 'clinic@x' }, branded, 'Local', ['clinic@x']],
])('with the clinic at %j and the site at %j, %s writes to %j', (config, site, name, emails) => {
  const branding = widgetBrandingValues({ config, siteConfigs: site });
  const deployment = { name, supportMail: 'live@x', supportMailTest: 'test@x' };
  expect(recipientsOf(branding, 'Clinic', deployment)).toEqual(
    emails.map((email) => ({ email, name: 'Vorabel Support' })),
  );
});

// A color without branding is ignored, and branding without a color keeps the usual one. In the
// last case both are branded and the site's color and logo win.
it.each<[Settings, Settings, string, string, RegExp]>([
  [{ [color]: '112233' }, {}, 'VB', '#399f9c', /vb-logo\.png$/],
  [{ ...branded, [color]: '112233' }, {}, 'Team', '#112233', /\/a\/5\/img\/account-logo/],
  [branded, {}, 'Team', '#399f9c', /account-logo/],
  [
    { ...branded, [color]: '112233' },
    { ...branded, [color]: '#445566', [ConfigKeys.supportWidgetEmailLogo]: 'east.png' },
    'Team',
    '#445566',
    /\/site-logos\/east\.png$/,
  ],
])('with the clinic at %j and the site at %j it is %s in %s', (config, site, name, shade, logo) => {
  const { mail, page } = mailOf({ config, siteConfigs: site });
  expect(mail.subject).toBe(`[${name} Mobile App] Pump`);
  expect('from_email' in mail).toBe(name === 'Team');
  // The title names the team in each case, while the subject does so only with branding.
  expect(page.querySelector('h1')?.textContent).toBe('[Team Mobile App] Pump');
  expect(page.querySelector('h1')?.getAttribute('style')).toContain(`color:${shade};`);
  expect(page.querySelector('img')?.src).toMatch(logo);
});

it('has the rows of number, attachment and site only where there is one', () => {
  const [east, west] = [1, 2].map((id) => ({ id, name: `Site ${id}` }));
  const group = String(AppConstants.patientGroupId);
  // A missing label adds nothing to the list, so an empty result means that none of the three rows
  // exists.
  const optional = ({ rows }: ReturnType<typeof mailOf>) =>
    ['Contact Number', 'Attachment', 'Site'].flatMap((label) => rows[label] ?? []);

  // One site is not enough for a staff member, and a patient with two sites gets no site row
  // either.
  expect(optional(mailOf({ mySites: [east] }))).toEqual([]);
  expect(optional(mailOf({ group, mySites: [east, west] }))).toEqual([]);
  expect(optional(mailOf({ group, mySites: [east] }, { contactMethod: 'Phone' }, 'a.png'))).toEqual(
    ['0123', expect.stringMatching(/\/feedback-widget\/a\.png$/), 'Site 1'],
  );
});

it('lets no typed text, name or setting become markup, and keeps line breaks', () => {
  // Closes a quoted attribute and its tag before it opens elements, so it would show in a style or
  // an address as well as between tags.
  const attack = '"><script>x</script><b onclick="x';
  const settings = { ...branded, [color]: attack, [ConfigKeys.supportWidgetEmailLogo]: attack };
  const { page, rows } = mailOf(
    {
      ...{ displayName: attack, username: attack, tenantName: attack },
      ...{ group: String(AppConstants.patientGroupId), mySites: [{ id: 1, name: attack }] },
      ...{ config: settings, siteConfigs: settings },
    },
    {
      feedbackSubject: `</title>${attack}`,
      feedbackDescription: 'a < b\r\nc',
      contactMethod: 'Phone',
      contactNumber: attack,
    },
    attack,
  );
  expect([...page.querySelectorAll('script, b, [onclick]')]).toEqual([]);
  expect(rows['Description']).toBe('a &lt; b<br>c');
});

// '0123' counts as 123 and '0' as nothing. An empty number matters only when a call is wanted.
it.each([
  [{ contactNumber: '' }, true],
  [{ feedbackSubject: '  ' }, false],
  [{ contactMethod: 'Phone' }, true],
  [{ contactMethod: 'Phone', contactNumber: '0' }, false],
])('feedback with %j is complete: %s', (change, expected) => {
  expect(isComplete({ ...feedback, ...change })).toBe(expected);
});

// Only the last extension counts, in either case of letters, and the limit itself is still
// allowed.
it.each([
  ['Scan.v2.PDF', 1, ['pdf'], undefined],
  ['scan.pdf', 1, undefined, 'ERROR_MESSAGES.FILE_FORMAT'],
  ['scan.pdf.exe', 1, ['pdf'], 'ERROR_MESSAGES.FILE_FORMAT'],
  ['scan.pdf', AppConstants.maxFileUploadSize + 1, ['pdf'], 'ERROR_MESSAGES.FILE_UPLOADSIZE'],
])('attaching %s of %d bytes among %j: %s', (name, size, allowed, problem) => {
  expect(fileProblem({ name, size }, allowed)).toBe(problem);
});
