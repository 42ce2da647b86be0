/*
 * Pins down the limits of the file rules and the texts of the size pipe, mostly at the values
 * where a result flips. The cases use plain objects with a name or size, since the rules read
 * nothing else of a file.
 */
import { decodedName, problemOfAdding, problemOfFile, problemOfSending } from './file-rules';
import { FileSizePipe } from './file-size-pipe';

const MB = 1024 * 1024;

describe('a picked file', () => {
  it.each<[string, number, 'size' | 'format', string | undefined]>([
    ['Consent.PDF', 20 * MB, 'size', undefined],
    ['pdf.exe', 1, 'size', 'FILE_FORMAT'],
    ['consent', 1, 'size', 'FILE_FORMAT'],
    ['consent.pdf', 20 * MB + 1, 'format', 'FILE_UPLOADSIZE'],
    ['film.mov', 21 * MB, 'size', 'FILE_UPLOADSIZE'],
    ['film.mov', 21 * MB, 'format', 'FILE_FORMAT'],
    ['a%20%3Cb%3E.pdf', 1, 'size', 'ERROR_MSG_INVALID_INPUT'],
  ])('%s of %i bytes, %s first: %s', (name, size, first, key) => {
    // An undefined key means that the file is accepted, and `&&` passes it on without the prefix.
    // Exactly 20 MB is still accepted; one byte more is not.
    expect(problemOfFile({ name, size }, ['pdf'], first)?.key).toBe(key && `ERROR_MESSAGES.${key}`);
  });

  it.each([
    ['care%20plan%26.pdf', 'care plan&.pdf'],
    ['care%26plan.pdf', 'care%26plan.pdf'],
    ['dose%20100%.pdf', 'dose%20100%.pdf'],
  ])('named %s is shown as %s', (name, shown) => {
    // The last name has a stray percent sign that can't be decoded, so it is kept whole, `%20`
    // included.
    expect(decodedName({ name })).toBe(shown);
  });
});

it('limits the count and the total size of a selection', () => {
  const files = (count: number, size = 1) => Array.from({ length: count }, () => ({ size }));
  expect(problemOfAdding(files(9))).toBeUndefined();
  expect(problemOfAdding(files(10))?.key).toBe('ERROR_MESSAGES.MAX_FILE_LENGTH');
  expect(problemOfSending(files(10, 2 * MB))).toBeUndefined();
  expect(problemOfSending(files(14))?.params).toEqual({ maxFileLength: 10, removeCount: 4 });
  // Three files pass the count, but 3 × 7 MB is 21 MB. The ten files of 2 MB above come to exactly
  // 20 MB and pass.
  expect(problemOfSending(files(3, 7 * MB))?.key).toBe('ERROR_MESSAGES.FILE_UPLOADSIZE');
});

// The unit is chosen before rounding: MB - 1 is just below 1024 KB, so it stays in KB and rounds
// to 1024.
it.each<[number | string | null | undefined, string, number?]>([
  [1023, '1023 bytes'],
  [1536, '2 KB'],
  [2560, '3 KB'],
  [MB - 1, '1024 KB'],
  [1.25 * MB, '1.3 MB'],
  [MB * MB, '1.00 TB'],
  ['2048', '2 KB'],
  [undefined, '0 bytes'],
  [null, '?'],
  ['large', '?'],
  [Infinity, '?'],
  [1536, '1.50 KB', 2],
])('writes the size %s as %s', (bytes, text, decimals?: number) => {
  expect(new FileSizePipe().transform(bytes, decimals)).toBe(text);
});
