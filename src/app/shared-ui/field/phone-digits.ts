// Numbers copied from an address book often stand between invisible marks of direction (Cf).
const separators = /[\s().\-\u2010-\u2015/\p{Cf}]/gu;

/** What is typed or pasted, such as "(212) 555-0177" or "+1 212 555 0177", as fields hold it. */
export function phoneDigits(text: string, dialCode = ''): string {
  const number = text.replace(separators, '');
  return dialCode && number.startsWith(dialCode) ? number.slice(dialCode.length) : number;
}

/**
 * The number as servers take it. Only once a form is sent is its country settled: numbers of North
 * America have ten digits and are often written with the 1 before them, but those of China begin so.
 */
export function nationalNumber(text: string, dialCode: string | undefined): string {
  const digits = phoneDigits(text, dialCode);
  return dialCode === '+1' ? digits.replace(/^1(?=\d{10}$)/, '') : digits;
}

/** Every form that asks for a person's number takes the same ones, as its field holds them. */
export function isPhoneNumber(digits: string): boolean {
  return /^[0-9]{7,12}$/.test(digits);
}
