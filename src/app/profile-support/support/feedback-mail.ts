/*
 * Turns a feedback and its context into the payload that the web hook takes. notifyMessage builds
 * the envelope and has getMailTemplate fill the HTML, for which the optional rows are made first.
 * Whether the tenant's branding is on decides the sender, the subject, the colors and the logo.
 * Nothing is sent or stored here, so the file must have been uploaded before, and its stored name
 * is passed in, or an empty text if there is none.
 */
import { environment } from '../../../environments/environment';
import { accountLogoUrl } from '../../core/config/account-logo';
import { AppConstants } from '../../core/constants/app-constants';
import { ServerPaths } from '../../core/constants/server-paths';
import type { UserData } from '../../core/state/user-data';
import type { TextParams } from '../../core/ui/text-service';
import { feedbackConstants } from './feedback-constants';
import { Feedback, wantsCall } from './feedback-form';
import { FeedbackMailTemplates } from './feedback-mail-templates';
import type { Recipient, WidgetBranding } from './widget-branding';

const { subjectPrefix, fileFolder, colorLabel, borderLabel } = feedbackConstants;

/** Who writes, from where, and in whose look. */
export interface MailContext {
  user: UserData;
  branding: WidgetBranding;
  teamName: string;
  platformValue: string;
  pageUrl: string;
  translate: (key: string, params?: TextParams) => string;
}

/**
 * The sender cuts the stored name out of the upload's reply at this same folder, so the two must
 * agree on it.
 */
export function attachmentUrl(storedFileName: string): string {
  return `${environment.apiServer}${ServerPaths.writableFilePath}${fileFolder}/${storedFileName}`;
}

/** What the web hook takes. */
export function notifyMessage(
  feedback: Feedback,
  to: Recipient[],
  storedFileName: string,
  context: MailContext,
) {
  const { branding, teamName, translate } = context;
  // Spreading false adds no keys, so without branding the three from fields are absent and not
  // merely empty.
  const message = {
    mode: 'email',
    // The hook's word for it, although the text is HTML.
    type: 'text/plain',
    text: getMailTemplate(feedback, storedFileName, context),
    subject: `[${projectName(context)}] ${feedback.feedbackSubject}`,
    to,
    data: { userInfo: {}, testId: '', timestamp: '' },
    // An attachment travels as its address in the text.
    fileAttachment: 'No',
    ...(branding.enableSupportWidgetBranding && {
      from_email: branding.supportWidgetFromEmail,
      from_name: translate('LABELS.APP_NAME_SUPPORT_CENTER', { appName: teamName }),
      from_domain: branding.SMTPDomain,
    }),
  };
  // The hook takes a list, here always of one mail. The sender reads the subject for its activity
  // record from that first entry.
  return { message: [message] };
}

function getMailTemplate(feedback: Feedback, storedFileName: string, context: MailContext): string {
  const { user, branding, teamName } = context;
  // A color that is set while branding is off doesn't count. Both false and an empty color lead to
  // the usual one below.
  const ownColor = branding.enableSupportWidgetBranding && branding.supportWidgetColorCode;
  // The replacement is a function because a plain string would have patterns such as $&
  // interpreted, and the color is a free setting. Only the first 'colorCode' is replaced.
  const style = (template: string, usual: string) =>
    template.replace('colorCode', () => ownColor || usual);
  const labelcolor = style(colorLabel, feedbackConstants.textColor);
  const userType = feedbackUserType(user);
  // Names a site only for a patient who has exactly one. With none or several, onlySite is
  // undefined and the row is left out, since the mail couldn't tell which site is meant.
  const [onlySite] =
    userType === AppConstants.userPatient && user.mySites?.length === 1 ? user.mySites : [];
  const templates = FeedbackMailTemplates;

  return templates.emailBodyTemplate({
    imageUrl: logoUrl(context),
    email_title: `[${teamName} ${feedbackConstants.subject}] ${feedback.feedbackSubject}`,
    message_honorifics: feedbackConstants.salutationFormal,
    message_body: context
      .translate('MESSAGES.EMAIL_MESSAGE_BODY_CONFIRMATION_FALSE')
      .replace(subjectPrefix, () => teamName),
    description: feedback.feedbackDescription,
    project_name: projectName(context),
    release_stage: `${AppConstants.pwa}-${context.platformValue}-${environment.name}`,
    organization: user.tenantName,
    type: feedback.feedbackType,
    feedbackUser: user.displayName,
    feedbackUserTypeText: templates.feedbackTemplate(userType, labelcolor),
    feedbackUserEmail: user.username ?? '',
    status: feedbackConstants.status,
    contactMethod: feedback.contactMethod,
    contactText: wantsCall(feedback)
      ? templates.contactNumberTemplate(feedback.contactNumber, labelcolor)
      : '',
    context: context.pageUrl,
    attachment:
      storedFileName && templates.attachmentTemplate(attachmentUrl(storedFileName), labelcolor),
    teamName,
    styles: style(borderLabel, feedbackConstants.headerColor),
    fontcolor: style(colorLabel, feedbackConstants.headerColor),
    labelcolor,
    siteText: onlySite ? templates.siteTemplate(onlySite.name ?? '', labelcolor) : '',
  });
}

/**
 * With a team called 'Team' the subject starts with '[Team Mobile App]' when branded and with '[VB
 * Mobile App]' when not. The title inside the mail doesn't use this and names the team either way.
 */
function projectName({ branding, teamName }: MailContext): string {
  const name = branding.enableSupportWidgetBranding ? teamName : subjectPrefix;
  return `${name} ${feedbackConstants.subject}`;
}

/**
 * The group is compared as a number, since it can arrive as text. Whatever is neither patient nor
 * partner counts as staff, also a group that is no number.
 */
function feedbackUserType({ group }: UserData): string {
  if (Number(group) === AppConstants.patientGroupId) return AppConstants.userPatient;
  return Number(group) === AppConstants.partnerGroupId
    ? AppConstants.partner
    : AppConstants.staffCapitalized;
}

/**
 * Without branding the common banner is used. With it, a site's own logo goes before the
 * account's, and that logo is filled only if the site is branded too.
 */
function logoUrl({ branding, user }: MailContext): string {
  if (!branding.enableSupportWidgetBranding) return environment.mailBannerUrl;
  const logo = branding.supportWidgetEmailLogo;
  return logo ? `${environment.apiBasePath}/site-logos/${logo}` : accountLogoUrl(user.tenantId);
}
