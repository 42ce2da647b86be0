/*
 * Serves one page with all mail the platform has sent, and a second address that returns only what
 * came after a given number of mails. Both use `mailsAfter`, so the first load and later additions
 * have the same markup. The page's script counts the articles it shows, asks for the mail beyond
 * that count and puts the answer on top. This needs a mailbox that only grows at its end, and
 * exactly one element per mail.
 */
import type { Area } from '../area';
import { escapeMarkup } from '../server/choice-page';
import { Answer, type Route } from '../server/route';
import { splitAtLinks, type Mail } from '../world/mailbox';
import type { World } from '../world/world';

/**
 * The pause between an answer and the next request, so slow answers don't pile up.
 */
const pollIntervalMs = 1000;
const channelNames = { email: 'E-mail', sms: 'Text message' };

/** Everybody's mail on one page, so that whoever tries the demo can get at codes and links. */
export const mailboxPage: Area = {
  routes: [
    html('', (world) => page(mailsAfter(world, 0))),
    html('new', (world, query) => mailsAfter(world, Number(query['after']) || 0)),
  ],
};

/**
 * The markup goes out as it is, so whoever builds it has to escape what comes from a mail.
 */
function html(
  endpoint: string,
  markup: (world: World, query: Record<string, string>) => string,
): Route {
  return {
    method: 'GET',
    server: 'mail',
    endpoint,
    open: true,
    answer: ({ query }, { world }) =>
      new Answer(200, markup(world, query), { 'Content-Type': 'text/html; charset=utf-8' }),
  };
}

/**
 * With five mails sent and a count of 3, this gives the fifth and then the fourth. `slice` makes a
 * copy, so `reverse` leaves the mailbox in its order.
 */
function mailsAfter({ mailbox, tenant }: World, count: number): string {
  return mailbox.sent
    .slice(count)
    .reverse()
    .map((mail) => article(mail, tenant.timeZone))
    .join('');
}

function article({ channel, to, subject, text, html, sentAt }: Mail, timeZone: string): string {
  // `sentAt` is in seconds, while `Date` takes milliseconds.
  const time = new Date(sentAt * 1000).toLocaleString('en-US', { timeZone, timeZoneName: 'short' });
  // Text and links alternate, with the links at odd indexes: in 'Open ', link, ' now' the link has
  // index 1. Escaping comes first, or it would break the anchors added after it.
  const body = splitAtLinks(text)
    .map(escapeMarkup)
    .map((piece, index) =>
      index % 2 ? `<a href="${piece}" target="_blank" rel="noopener">${piece}</a>` : piece,
    );
  return `<article>
    <header><b>${escapeMarkup(to)}</b> <span>${channelNames[channel]} · ${time}</span></header>
    ${subject && `<h2>${escapeMarkup(subject)}</h2>`}
    ${html ? htmlBody(html) : `<p>${body.join('')}</p>`}
  </article>`;
}

/** A client wrote it, so it runs no script and has no origin. */
function htmlBody(html: string): string {
  const style = 'width: 100%; height: 640px; border: 0';
  // Escaping keeps quotes in the message from ending the attribute. The browser undoes it before
  // it reads the document.
  return `<iframe sandbox title="Message" style="${style}" srcdoc="${escapeMarkup(html)}"></iframe>`;
}

/** New mail is added on top and nothing is redrawn, so a code that is being copied stays selected. */
function page(mails: string): string {
  // `#mails` must hold no white space when there is no mail, or `:empty` no longer matches and the
  // hint is gone. A failed request is simply repeated after the pause.
  return `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>Mailbox</title>
  <link rel="icon" href="data:," />
  <style>
    body { max-width: 40em; margin: 32px auto; padding: 0 16px; background: #f6f8f9; color: #16282e; font: 1rem/1.5 system-ui; }
    h1 { margin: 0; font-size: 1.25rem; }
    h2 { margin: 8px 0 0; font-size: 1rem; }
    h1 + p, span, #mails:empty::after { color: #54666c; font-size: 0.875rem; }
    #mails:empty::after { content: 'Nothing has been sent yet.'; }
    article { margin-top: 12px; padding: 16px; border: 1px solid #dde4e7; border-radius: 12px; background: #fff; overflow-wrap: anywhere; }
    header { display: flex; flex-wrap: wrap; justify-content: space-between; align-items: baseline; gap: 0 16px; }
    article p { margin: 4px 0 0; white-space: pre-wrap; }
    a { display: inline-block; max-width: 100%; overflow: hidden; color: #1c6272; text-overflow: ellipsis; vertical-align: bottom; white-space: nowrap; }
  </style>
  <main>
    <h1>Mailbox</h1>
    <p>What the demo clinic sends by e-mail or text message arrives here, newest first.</p>
    <div id="mails" aria-live="polite">${mails}</div>
  </main>
  <script>
    const mails = document.getElementById('mails');
    async function poll() {
      try {
        const answer = await fetch('new?after=' + mails.children.length);
        if (answer.ok) mails.insertAdjacentHTML('afterbegin', await answer.text());
      } catch {
        // The platform has stopped; it may come back.
      }
      setTimeout(poll, ${pollIntervalMs});
    }
    poll();
  </script>
</html>`;
}
