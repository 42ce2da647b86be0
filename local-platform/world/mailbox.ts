import { nowInSeconds } from './clock';
import { hasAccount, type Person } from './people';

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

  /** Codes and the like, also to those who want no notifications. */
  tell(person: Person, subject: string, text: string): void {
    const address = emailOf(person);
    if (address) this.email(address, subject, text);
    else this.sms(person.mobile ?? '', text);
  }

  /** Ends with the way to get no more of them, and leaves out those who have taken it. */
  notify(person: Person, subject: string, text: string): void {
    const whole = `${text}\n\nTo get no more of these messages: ${this.unsubscribeLinkOf(person)}`;
    const channel = channelOf(person);
    if (channel === 'email') this.email(emailOf(person), subject, whole);
    else if (channel === 'sms') this.sms(person.mobile ?? '', whole);
  }

  /** What a person got by either channel, oldest first. */
  of(person: Person): Mail[] {
    return this.sent.filter(({ to }) => to === emailOf(person) || to === person.mobile);
  }
}

/** Nothing for whoever signs in with a number. */
export function emailOf({ email, username }: Person): string {
  return email || (username.includes('@') ? username : '');
}

/** Whoever has a user name beside the address, or a number, signs in with that. */
function signsInWithAddress({ email, username }: Person): boolean {
  return !email && username.includes('@');
}

/** For a new address. A user name of one's own stays, and any other one is the address. */
export function addressFields(person: Person, address: string): Pick<Person, 'username' | 'email'> {
  const { username } = person;
  if (!hasAccount(person) || signsInWithAddress(person)) return { username: address, email: '' };
  return { username, email: address.toLowerCase() === username.toLowerCase() ? '' : address };
}

/** How notifications reach a person: by e-mail if they can, else by text message, or not at all. */
export function channelOf(person: Person): Mail['channel'] | undefined {
  const { mobile, optedOutOf = [] } = person;
  if (emailOf(person) && !optedOutOf.includes('email')) return 'email';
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
