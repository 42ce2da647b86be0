import { nowInSeconds } from './clock';
import type { Person } from './people';

export interface Mail {
  channel: 'email' | 'sms';
  /** An e-mail address or a mobile number. */
  to: string;
  /** Empty in a text message. */
  subject: string;
  /** Plain text. */
  text: string;
  /** In place of the text. */
  html?: string;
  sentAt: number;
}

/** The e-mails and text messages that the servers have sent. */
export class Mailbox {
  /** Oldest first. */
  readonly sent: Mail[] = [];

  constructor(private readonly unsubscribeLinkOf: (person: Person) => string) {}

  email(to: string, subject: string, text: string): void {
    this.sent.push({ channel: 'email', to, subject, text, sentAt: nowInSeconds() });
  }

  htmlEmail(to: string, subject: string, html: string): void {
    this.sent.push({ channel: 'email', to, subject, text: '', html, sentAt: nowInSeconds() });
  }

  sms(to: string, text: string): void {
    this.sent.push({ channel: 'sms', to, subject: '', text, sentAt: nowInSeconds() });
  }

  /** Ends with the way to get no more of them, and leaves out those who have taken it. */
  notify(person: Person, subject: string, text: string): void {
    const whole = `${text}\n\nTo get no more of these messages: ${this.unsubscribeLinkOf(person)}`;
    const channel = channelOf(person);
    if (channel === 'email') this.email(person.username, subject, whole);
    else if (channel === 'sms') this.sms(person.mobile ?? '', whole);
  }

  /** What a person got by either channel, oldest first. */
  of({ username, mobile }: Person): Mail[] {
    return this.sent.filter(({ to }) => to === username || to === mobile);
  }
}

/** How notifications reach a person: by e-mail if they can, else by text message, or not at all. */
export function channelOf({
  username,
  mobile,
  optedOutOf = [],
}: Person): Mail['channel'] | undefined {
  // Who was invited by text message alone signs in with the number.
  if (username && username !== mobile && !optedOutOf.includes('email')) return 'email';
  return mobile && !optedOutOf.includes('sms') ? 'sms' : undefined;
}

const link = /(https?:\/\/[^\s<>"]*[^\s<>".,;:!?)])/;

/** The text in pieces, of which every second one is a link. */
export function splitAtLinks(text: string): string[] {
  return text.split(link);
}

export function linksIn({ text }: Mail): string[] {
  return splitAtLinks(text).filter((_piece, index) => index % 2 === 1);
}
