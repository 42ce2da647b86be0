/*
 * Adds a script to a downloaded page, so that the page and the app can talk through messages
 * alone. The script first replaces the two storages with ones in memory, then reports the user's
 * input as it happens. A message with uploadData fills the fields and one with isLeaving changes
 * nothing, but both end by calling the page's own getFormData. Times are split over several
 * fields: "14:05" puts 14 in id_1, 05 in id_2 and PM in id_4.
 */
import { markupOf, parsePage } from './page-markup';

/** Runs in a downloaded page, whose sandbox the app can't reach into, before the page's own scripts. */
const bridgeScript = `(() => {
  // In a sandbox the real ones throw.
  for (const name of ['localStorage', 'sessionStorage']) {
    const items = new Map();
    const value = {
      get length() { return items.size; },
      key: (index) => [...items.keys()][index] ?? null,
      getItem: (key) => items.get(String(key)) ?? null,
      setItem: (key, item) => void items.set(String(key), String(item)),
      removeItem: (key) => void items.delete(String(key)),
      clear: () => items.clear(),
    };
    Object.defineProperty(window, name, { value });
  }

  const setParts = (id, parts) => {
    for (const [suffix, value] of Object.entries(parts)) {
      const element = document.getElementById(id + '_' + suffix);
      if (element) element.value = value;
    }
  };

  const restore = ({ id, type, value }) => {
    const text = String(value ?? '');
    if (type === 'date') {
      const [year, month, day] = text.split('-');
      if (year && month && day) setParts(id, { 1: month, 2: day, 3: year });
      return;
    }
    if (type === 'time') {
      const [hours, minutes] = text.split(':');
      if (hours && minutes) setParts(id, { 1: hours, 2: minutes, 4: hours >= 12 ? 'PM' : 'AM' });
      return;
    }
    if (type === 'radio') {
      [...document.getElementsByName(id)].find((option) => option.value === text)?.click();
      return;
    }
    const element = document.getElementById(id);
    if (!element) {
      console.warn('Element with id ' + id + ' not found');
    } else if (['select', 'textarea', 'text', 'price'].includes(type)) {
      element.value = text;
      element.dispatchEvent(new Event('change', { bubbles: true }));
    } else if (type === 'checkbox') {
      if (element.checked !== (text === '1')) element.click();
    } else if (type !== 'signature') {
      console.warn('Unsupported element type: ' + type);
    } else if (text) {
      element.value = text;
      setTimeout(() => window.drawSignatures(), 500);
    }
  };

  // Not what restoring the values sets off. A signature is only drawn.
  for (const name of ['input', 'change', 'pointerup']) {
    addEventListener(name, ({ isTrusted }) => {
      if (isTrusted) parent.postMessage({ hasNewInput: true }, '*');
    }, true);
  }

  addEventListener('message', ({ source, data }) => {
    if (source !== parent) return;
    if (Array.isArray(data?.uploadData)) data.uploadData.filter(Boolean).forEach(restore);
    else if (!data?.isLeaving) return;
    window.getFormData(false);
  });
})();`;

/**
 * Returns new markup and leaves the given one as it was.
 */
export function withBridge(formContent: string): string {
  // The parser supplies a head even where the markup has none, so the prepend below has a place to
  // go.
  const page = parsePage(formContent);
  const script = page.createElement('script');
  // Script text is written out unescaped, so the bridge must never contain a closing script tag,
  // which would end it early.
  script.textContent = bridgeScript;
  // It has to come first: a page script that touched localStorage before the replacement would
  // throw.
  page.head.prepend(script);
  return markupOf(page);
}
