import { Service, inject } from '@angular/core';
import type { Directory } from '@capacitor/filesystem';
import { PlatformInfo } from './platform-info';

const folder = 'Download';

/** The web view's and the system's folders in the cache, whose files are open while the app runs. */
const foldersInUse = /web ?view|webkit|^[a-z]+(\.[a-z]\w*){2,}/i;

/** Files on the phone: written by the app, then opened or passed on by others. */
@Service()
export class PhoneFiles {
  private readonly platform = inject(PlatformInfo);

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

  /**
   * Removes what was written only to be looked at, and the copies that camera, scanner and file
   * picker leave behind. Those are found by their place: a scan names no file, and the one that a
   * picker names may be the user's own. Never fails.
   */
  async clearCache(): Promise<void> {
    try {
      const { Directory } = await import('@capacitor/filesystem');
      // On iOS the external cache is another name for the user's documents.
      const other =
        this.platform.platformValue === 'ios' ? Directory.Temporary : Directory.ExternalCache;
      await Promise.allSettled([Directory.Cache, other].map(empty));
    } catch {
      // The next start without a user tries again.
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

async function empty(directory: Directory): Promise<void> {
  const { Filesystem } = await import('@capacitor/filesystem');
  const { files } = await Filesystem.readdir({ path: '', directory });
  await Promise.allSettled(
    files.map(async ({ name: path, type }) => {
      if (type === 'file') await Filesystem.deleteFile({ path, directory });
      else if (!foldersInUse.test(path))
        await Filesystem.rmdir({ path, directory, recursive: true });
    }),
  );
}
