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
  sentAt: number;
}

/** The e-mails and text messages that the servers have sent. */
export class Mailbox {
  /** Oldest first. */
  readonly sent: Mail[] = [];

  email(to: string, subject: string, text: string): void {
    this.sent.push({ channel: 'email', to, subject, text, sentAt: nowInSeconds() });
  }

  sms(to: string, text: string): void {
    this.sent.push({ channel: 'sms', to, subject: '', text, sentAt: nowInSeconds() });
  }

  /** By e-mail, or by text message to somebody who has only a mobile number. */
  notify({ username, mobile }: Person, subject: string, text: string): void {
    if (username) this.email(username, subject, text);
    else if (mobile) this.sms(mobile, text);
  }

  /** What a person got by either channel, oldest first. */
  of({ username, mobile }: Person): Mail[] {
    return this.sent.filter(({ to }) => to === username || to === mobile);
  }
}

const link = /(https?:\/\/[^\s<>"]*[^\s<>".,;:!?)])/;

/** The text in pieces, of which every second one is a link. */
export function splitAtLinks(text: string): string[] {
  return text.split(link);
}

export function linksIn({ text }: Mail): string[] {
  return splitAtLinks(text).filter((_piece, index) => index % 2 === 1);
}
