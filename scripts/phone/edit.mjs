import { readFileSync, writeFileSync } from 'node:fs';

/**
 * Puts each text before its anchor, unless the file has it already. A missing anchor means that
 * Capacitor's template has changed, and must not pass in silence.
 */
export function insertOnce(file, insertions) {
  let content = readFileSync(file, 'utf8');
  for (const { text, before, unless = text.trim() } of insertions) {
    if (content.includes(unless)) continue;
    const at = content.search(before);
    if (at < 0) throw new Error(`${file} has no ${before}`);
    content = `${content.slice(0, at)}${text}\n${content.slice(at)}`;
  }
  writeFileSync(file, content);
}

export function replaceIn(file, pattern, replacement) {
  const content = readFileSync(file, 'utf8');
  if (!pattern.test(content)) throw new Error(`${file} has no ${pattern}`);
  writeFileSync(file, content.replace(pattern, replacement));
}
