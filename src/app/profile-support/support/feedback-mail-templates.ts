/*
 * Builds the HTML of the feedback mail from plain values. The small templates each make one
 * finished table row, which the caller makes beforehand and hands to emailBodyTemplate, or
 * replaces by an empty text to leave the row out. The body template adds the fixed rows and sets
 * all of them in a table inside the outer one. Escaping happens here, so callers pass their values
 * raw.
 */
import { escapeHtml } from '../../core/helpers/escape-html';

export interface EmailBodyFields {
  imageUrl: string;
  email_title: string;
  message_honorifics: string;
  message_body: string;
  description: string;
  project_name: string;
  release_stage: string;
  organization: string;
  type: string;
  feedbackUser: string;
  feedbackUserEmail: string;
  status: string;
  contactMethod: string;
  context: string;
  teamName: string;
  /** Declarations for style attributes: the rule under the title, the title, the labels. */
  styles: string;
  fontcolor: string;
  labelcolor: string;
  /** Finished rows, or empty. These four are markup; all other fields are plain text. */
  feedbackUserTypeText: string;
  contactText: string;
  attachment: string;
  siteText: string;
}

const font = 'font-family:Arial,sans-serif;font-size:14px;line-height:20px;';
const cell = `${font}padding:8px 0;background-color:#ffffff;vertical-align:top;`;
const grey = 'color:#5e5e5e;';
const table = 'width="100%" cellpadding="0" cellspacing="0" border="0"';

/**
 * Escaping has to come first, or the break tags would be escaped with the text. The pair of
 * carriage return and line feed is tried before either alone, so a Windows line end gives one
 * break and not two.
 */
const withLineBreaks = (text: string) => escapeHtml(text).replace(/\r\n?|\n/g, '<br>');

/**
 * The value and the style are escaped, but the label goes in as it is, so it must stay a fixed
 * text from the code.
 */
function row(label: string, value: string, labelStyle: string): string {
  return (
    `<tr><td width="20%" style="${cell}padding-right:12px;font-weight:bold;${escapeHtml(labelStyle)}">${label}</td>` +
    `<td width="80%" style="${cell}${grey}word-break:break-word;">${withLineBreaks(value)}</td></tr>`
  );
}

/** Tables and inline styles only: mail programs drop style sheets and know no newer layout. */
export const FeedbackMailTemplates = {
  contactNumberTemplate: (number: string, labelStyle: string) =>
    row('Contact Number', number, labelStyle),
  attachmentTemplate: (url: string, labelStyle: string) => row('Attachment', url, labelStyle),
  feedbackTemplate: (userType: string, labelStyle: string) =>
    row('User Type', userType, labelStyle),
  siteTemplate: (siteName: string, labelStyle: string) => row('Site', siteName, labelStyle),

  emailBodyTemplate(fields: EmailBodyFields): string {
    const fixed = (label: string, value: string) => row(label, value, fields.labelcolor);
    const paragraph = (markup: string) =>
      `<tr><td style="${font}${grey}padding:16px 24px 0;">${markup}</td></tr>`;
    const [title, team] = [fields.email_title, fields.teamName].map(escapeHtml);
    // An empty address stays an empty text, so the mail has no logo row instead of a broken image.
    const logo =
      fields.imageUrl &&
      paragraph(`<img src="${escapeHtml(fields.imageUrl)}" alt="${team}" height="48">`);
    // This is the order in the mail. The entries without fixed are finished rows already, and
    // fixed would escape their markup. An empty one only leaves a blank line in the source.
    const rows = [
      fixed('Description', fields.description),
      fixed('Type', fields.type),
      fixed('Status', fields.status),
      fixed('User', fields.feedbackUser),
      fields.feedbackUserTypeText,
      fixed('Email', fields.feedbackUserEmail),
      fixed('Contact Method', fields.contactMethod),
      fields.contactText,
      fields.attachment,
      fixed('Organization', fields.organization),
      fields.siteText,
      fixed('Project', fields.project_name),
      fixed('Release Stage', fields.release_stage),
      fixed('Context', fields.context),
    ];
    // The caller's declarations end their style attributes, so they win over an equal property
    // before them.
    return `<!DOCTYPE html>
<html lang="en">
<head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${title}</title></head>
<body style="margin:0;padding:16px;background-color:#f4f4f4;">
<table role="presentation" align="center" ${table} style="max-width:640px;background-color:#ffffff;">
${logo}
<tr><td style="padding:16px 24px;border-bottom-width:2px;border-bottom-style:solid;${escapeHtml(fields.styles)}">
<h1 style="margin:0;font-family:Arial,sans-serif;font-size:20px;line-height:28px;${escapeHtml(fields.fontcolor)}">${title}</h1>
</td></tr>
${paragraph(`${escapeHtml(fields.message_honorifics)},<br>${escapeHtml(fields.message_body)}`)}
${paragraph(`<table ${table}>\n${rows.join('\n')}\n</table>`)}
<tr><td style="${font}${grey}padding:16px 24px 24px;">${team}</td></tr>
</table>
</body>
</html>`;
  },
} as const;
