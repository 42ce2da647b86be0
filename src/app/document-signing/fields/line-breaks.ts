/** Whether a text, without wrapping, is wider than its box. */
export type TextBreak = (text: string) => boolean;

const firstProbe = 64;

/** The server breaks no lines, so a text is sent broken as its box shows it. */
export function applyLineBreaks(text: string, textBreak: TextBreak): string {
  let broken = '';
  let rest = text;
  for (;;) {
    const overflowing = findNextBreakLength(rest, textBreak);
    if (overflowing === null) return broken + rest;
    const fitting = rest.slice(0, overflowing - 1);
    const line = /^[^]*[ +-]/.exec(fitting)?.[0] ?? fitting;
    broken += `${line}\n`;
    rest = rest.slice(line.length);
  }
}

/** The length of the shortest start of the text that overflows: at least 2, so that lines advance. */
function findNextBreakLength(text: string, textBreak: TextBreak): number | null {
  if (text.length < 2) return null;
  let low = 0;
  let high = firstProbe;
  while (!textBreak(text.slice(0, high))) {
    if (high >= text.length) return null;
    [low, high] = [high, high * 2];
  }
  while (high - low > 1) {
    const middle = Math.floor((low + high) / 2);
    if (textBreak(text.slice(0, middle))) high = middle;
    else low = middle;
  }
  return Math.max(high, 2);
}

/** Measures in a hidden copy: writing into the box itself would send its caret to the end. */
export function brokenText(box: HTMLTextAreaElement): string {
  const { fontFamily, fontSize, letterSpacing } = getComputedStyle(box);
  const { clientWidth, ownerDocument, value } = box;
  const copy = ownerDocument.createElement('span');
  copy.style.cssText = 'position: fixed; visibility: hidden; white-space: pre; contain: layout';
  Object.assign(copy.style, { fontFamily, fontSize, letterSpacing });
  ownerDocument.body.append(copy);
  const broken = applyLineBreaks(value, (text) => {
    // Blanks at the end of a line hang over the box's edge.
    copy.textContent = text.replace(/ +$/gm, '');
    return copy.offsetWidth > clientWidth;
  });
  copy.remove();
  return broken;
}
