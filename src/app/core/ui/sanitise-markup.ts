import createPurifier, { type Config } from 'dompurify';
import { decodeOrKeep } from '../helpers/decode-percent';

// Messages, banners, alerts and display names carry markup that other people wrote.

/** An instance of its own, so that rules which a library adds to the shared one don't apply here. */
const purifier = createPurifier(window);

const RULES: Config = {
  USE_PROFILES: { html: true },
  ADD_TAGS: ['ion-icon'],
  // Chat attachments, mentions and quotes are recognised by these; links may open outside the app.
  ADD_ATTR: ['ng-click', 'ng-src', 'attr.data-target', 'target'],
  // A style sheet would restyle the whole app, a form would send what is typed to anybody.
  FORBID_TAGS: ['style', 'form'],
  // These lift an element into the browser's top layer, out of the box that confines the markup.
  FORBID_ATTR: ['popover', 'popovertarget', 'command', 'commandfor'],
  // Pictures that were just taken have addresses of the browser or of the phone's file bridge.
  ALLOWED_URI_REGEXP:
    /^(?:(?:https?|mailto|tel|sms|blob|capacitor):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
};

// Once: reading the rules takes longer than cleaning a message.
purifier.setConfig(RULES);

/** Also "data-src" and its like: the viewers open what stands there. */
const ADDRESS_NAME = /(?:src|href)$/i;

const SCRIPT_URL = /^(?:javascript|vbscript|data:(?!image\/|audio\/|video\/))/i;

/** Styles that run code in old browsers, or lay themselves over the app's own controls. */
const HARMFUL_STYLE = /expression\(|script:|behavior:|-moz-binding|position:(?:fixed|sticky)/i;

/** The value as a lenient reader may take it: without blanks, control characters and encoding. */
function plain(value: string): string {
  // eslint-disable-next-line no-control-regex
  return decodeOrKeep(value).replace(/[\u0000-\u0020\u007f-\u00a0]/g, '');
}

purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
  const { attrName, attrValue } = attribute;
  if (attrName === 'style') {
    // The browser's own reading, with comments and escapes resolved.
    const read = (element as HTMLElement).style?.cssText ?? '';
    if (HARMFUL_STYLE.test(plain(attrValue)) || HARMFUL_STYLE.test(plain(read))) {
      attribute.keepAttr = false;
    }
  } else if (ADDRESS_NAME.test(attrName)) {
    // An icon draws the picture behind its address into the page itself, with the links in it.
    const isIcon = element.nodeName === 'ION-ICON' && attrName === 'src';
    if (isIcon || SCRIPT_URL.test(plain(attrValue))) attribute.keepAttr = false;
  }
});

purifier.addHook('afterSanitizeAttributes', (element) => {
  if (element.hasAttribute('target')) element.setAttribute('rel', 'noopener noreferrer');
});

/**
 * Removes what could run or send anything (scripts, event attributes, script addresses, forms) and
 * keeps the rest. The result may be shown as trusted markup.
 */
export function sanitiseMarkup(markup: string | null | undefined): string {
  return purifier.sanitize(markup ?? '');
}
