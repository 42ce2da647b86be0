import { Service } from '@angular/core';

const folder = 'Download';

/** Files on the phone: written by the app, then opened or passed on by others. */
@Service()
export class PhoneFiles {
  /**
   * Answers the file's address on the phone. Throws when the user or the phone refuses.
   * @param data the file's bytes in Base64
   * @param isKept where the user finds it later, not only for the moment
   */
  async write(name: string, data: string, isKept: boolean): Promise<string> {
    const { Directory, Filesystem } = await import('@capacitor/filesystem');
    const { publicStorage } = await Filesystem.requestPermissions();
    if (publicStorage !== 'granted') throw new Error('The user allows no files.');
    const directory = isKept ? Directory.ExternalStorage : Directory.Cache;
    const isTaken = (path: string) =>
      Filesystem.stat({ path, directory }).then(
        () => true,
        () => false,
      );
    // Many documents are called "scan.pdf", and a kept one must not replace another.
    let path = `${folder}/${name}`;
    for (let copy = 1; isKept && (await isTaken(path)); copy++) {
      path = `${folder}/${name.replace(/(\.[^.]*)?$/, ` (${copy})$1`)}`;
    }
    const { uri } = await Filesystem.writeFile({ path, data, directory, recursive: true });
    if (!uri) throw new Error('The file was not written.');
    return uri;
  }

  /** Removes what was written only to be looked at. Never fails: there may be nothing. */
  async clearCache(): Promise<void> {
    try {
      const { Directory, Filesystem } = await import('@capacitor/filesystem');
      await Filesystem.rmdir({ path: folder, directory: Directory.Cache, recursive: true });
    } catch {
      // The folder is made with its first file.
    }
  }

  /** Hands a written file to the app that the phone has for its type. Throws when it has none. */
  async open(address: string, type: string): Promise<void> {
    const { FileOpener } = await import('@capacitor-community/file-opener');
    await FileOpener.open({ filePath: address, contentType: type });
  }

  /** Lets the user choose where a written file goes. Choosing nothing is fine too. */
  async share(address: string): Promise<void> {
    const { Share } = await import('@capacitor/share');
    try {
      await Share.share({ files: [address] });
    } catch (error) {
      if (!/cancel/i.test(String(error))) throw error;
    }
  }
}
