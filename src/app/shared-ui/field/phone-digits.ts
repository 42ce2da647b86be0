const separators = /[\s().\-\u2013/]/g;

/** The number as servers take it, from "(212) 555-0177" or "+1 212 555 0177". */
export function phoneDigits(text: string, dialCode = ''): string {
  const number = text.replace(separators, '');
  if (dialCode && number.startsWith(dialCode)) return number.slice(dialCode.length);
  // Numbers of North America have ten digits, and are often written with the 1 before them.
  return dialCode === '+1' ? number.replace(/^1(?=\d{10}$)/, '') : number;
}
