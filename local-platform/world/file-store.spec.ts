import { FileStore } from './file-store';

describe('the file store', () => {
  it.each([
    ['Wound_1.JPG', '.jpg'],
    ['../../etc/passwd', ''],
    ['note.a"b', ''],
  ])('keeps nothing of the name %s but a plain extension', async (fileName, extension) => {
    const files = new FileStore();
    const first = await files.putUpload(new File(['one'], fileName), 34);
    const second = await files.putUpload(new File(['two'], fileName), 35);

    expect(first.name.replace(/^[0-9a-f]{32}/, '')).toBe(extension);
    expect(String(files.get(first.name)?.content)).toBe('one');
    expect(files.get(fileName)).toBeUndefined();
    expect(files.ownedBy(35)).toEqual([second]);
  });
});
