import { Answer } from './route';

/** A page of somebody else's system, on which a person decides where to go. */
export function choicePage(
  title: string,
  text: string,
  choices: { label: string; url: string }[],
): Answer {
  const links = choices.map(
    ({ label, url }) => `<a href="${escapeMarkup(url)}">${escapeMarkup(label)}</a>`,
  );
  return outsidePage(title, `<p>${escapeMarkup(text)}</p>${links.join('')}`);
}

/** A page of somebody else's system, in colours that are not the app's. */
export function outsidePage(title: string, markup: string, status = 200): Answer {
  const page = `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>${escapeMarkup(title)}</title>
  <link rel="icon" href="data:," />
  <style>
    body { max-width: 360px; margin: 12vh auto; padding: 0 16px; font: 16px/1.5 system-ui; color: #2b2540; }
    a, button, input { box-sizing: border-box; width: 100%; font: inherit; }
    input { margin-top: 4px; padding: 10px; }
    a, button { display: block; border: 0; margin-top: 12px; padding: 12px; border-radius: 4px; background: #5b3fa0; color: #fff; text-align: center; text-decoration: none; }
  </style>
  <h1>${escapeMarkup(title)}</h1>
  ${markup}
</html>`;
  return new Answer(status, page, { 'Content-Type': 'text/html; charset=utf-8' });
}

/** Sends the browser on. */
export function redirect(url: string): Answer {
  return new Answer(302, '', { Location: url });
}

export function escapeMarkup(text: string): string {
  return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}
