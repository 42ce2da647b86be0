/** By its name. What is no translation key, such as a server's own words, may be a refusal. */
export const isSuccess = (key: string): boolean =>
  /^\w*MESSAGES\.\w+$/.test(key) && key.includes('SUCCESS');

const shortestMs = 5000;
/** Slow readers take about as long for a letter, and look up from their work first. */
const msPerLetter = 70;
const lookUpMs = 1000;

export function readingTimeMs(markup: string): number {
  const text = markup.replace(/<[^>]*>/g, '');
  return Math.max(shortestMs, lookUpMs + text.length * msPerLetter);
}
