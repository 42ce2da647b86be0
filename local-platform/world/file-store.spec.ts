/*
 * Checks that uploads sharing a file name stay separate, and that the store's own name keeps at
 * most a plain extension.
 */
import { FileStore } from './file-store';

describe('the file store', () => {
  it.each([
    ['Wound_1.JPG', '.jpg'],
    ['../../etc/passwd', ''],
    ['note.a"b', ''],
  ])('keeps nothing of the name %s but a plain extension', (fileName, extension) => {
    const files = new FileStore();
    const put = (text: string, ownerId: number) =>
      files.put({ fileName, contentType: 'text/plain', content: Buffer.from(text), ownerId });
    const first = put('one', 34);
    const second = put('two', 35);

    // Sixteen random bytes make 32 hex digits; what remains after them must be the extension
    // alone.
    expect(first.name.replace(/^[0-9a-f]{32}/, '')).toBe(extension);
    expect(String(files.get(first.name)?.content)).toBe('one');
    expect(files.get(fileName)).toBeUndefined();
    expect(files.ownedBy(35)).toEqual([second]);
  });
});
