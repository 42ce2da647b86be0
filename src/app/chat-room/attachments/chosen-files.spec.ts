/*
 * Checks how many files of a choice are accepted and which messages explain the rest, using plain
 * objects with a name and a size in place of real files.
 */
import { sortChosenFiles } from './chosen-files';

/**
 * A name that starts with "huge" gets 21 * 1,048,576 = 22,020,096 bytes, which has to be over the
 * size limit; others get one byte.
 */
const file = (name: string) => ({ name, size: name.startsWith('huge') ? 21 * 2 ** 20 : 1 }) as File;
const many = (count: number) => Array.from({ length: count }, (_, index) => `${index}.pdf`);

describe('sortChosenFiles', () => {
  // Columns: chosen names, files already attached, number accepted, expected messages. With nine
  // attached and three chosen, one still fits.
  it.each([
    ['ten', many(10), 0, 10, []],
    ['eleven', many(11), 0, 0, ['MAX_FILE_LENGTH']],
    ['three more than nine', many(3), 9, 1, ['MAX_FILE_LENGTH']],
    ['a large one last', ['a.PDF', 'huge.png'], 0, 1, ['FILE_UPLOADSIZE']],
    ['a kind that no chat carries', ['a.txt', 'b.png'], 0, 1, ['FILE_FORMAT']],
  ])('takes of %s', (_what, names, attached, count, keys) => {
    // The configuration lets txt through here, so a.txt is turned down by the later check of
    // formats.
    const { accepted, problems } = sortChosenFiles(names.map(file), attached, [
      'pdf',
      'png',
      'txt',
    ]);
    expect(accepted).toHaveLength(count);
    expect(problems.map(({ key }) => key)).toEqual(keys.map((key) => `ERROR_MESSAGES.${key}`));
  });

  it('names all that the configuration refuses in one message', () => {
    expect(sortChosenFiles(['a.doc', 'b.pdf', 'c'].map(file), 0, ['pdf']).problems).toEqual([
      {
        key: 'ERROR_MESSAGES.FILE_TYPE_NOT_ALLOWED',
        params: { errorFileName: 'a.doc,c', formats: 'PDF' },
      },
    ]);
  });
});
