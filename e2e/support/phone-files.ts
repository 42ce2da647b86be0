/*
 * Keeps the phone's files in one map from address to content, without entries for folders: a
 * folder exists as long as some address starts with its own. `FileOpener` and `Share` look
 * addresses up in the same map, so handing over a file that was not written fails. `filesIn` and
 * `leaveFile` go through the phone's plugin methods, so they also meet a test's replacements.
 */
import type { Phone } from './phone';
import type { PhonePlugins } from './phone-plugins';

interface FilePlace {
  path: string;
  directory: string;
}

interface Listing {
  files: { name: string; type: 'file' | 'directory' }[];
}

/** The paths of all files in one of the phone's folders, however deep. */
export function filesIn(phone: Phone, directory: string, path = ''): string[] {
  const { readdir } = phone.plugins['Filesystem'];
  // The listing must come at once, not as a promise. Folders are passed down with a closing slash,
  // so that inside `a/` the file `a/b.txt` is listed as `b.txt`.
  return (readdir({ directory, path } as never, phone) as Listing).files.flatMap(
    ({ name, type }) =>
      type === 'file' ? [path + name] : filesIn(phone, directory, `${path}${name}/`),
  );
}

/** Leaves a file as the phone or one of its plugins would. */
export function leaveFile(phone: Phone, directory: string, path: string): void {
  phone.plugins['Filesystem']['writeFile']({ directory, path, data: '' } as never, phone);
}

/** A phone's folders, and the apps that files are handed to. */
export function phoneFiles(): PhonePlugins {
  const files = new Map<string, string>();
  const addressOf = ({ path, directory }: FilePlace) => `file:///${directory}/${encodeURI(path)}`;
  const within = (place: FilePlace) =>
    [...files.keys()].filter((uri) => uri.startsWith(addressOf(place)));
  const find = (uri: string) => {
    if (!files.has(uri)) throw new Error('File does not exist.');
    return { uri };
  };
  return {
    Filesystem: {
      requestPermissions: () => ({ publicStorage: 'granted' }),
      stat: (place: FilePlace) => find(addressOf(place)),
      readdir: (place: FilePlace): Listing => {
        const paths = within(place).map((uri) => decodeURI(uri.slice(addressOf(place).length)));
        // The set merges files of one subfolder: `a/x.txt`, `a/y.txt` and `b.txt` give `a` and
        // `b.txt`. Only `b.txt` is itself a whole path, so `a` becomes a directory.
        const names = new Set(paths.map((path) => path.split('/')[0]));
        return {
          files: [...names].map((name) => ({
            name,
            type: paths.includes(name) ? 'file' : 'directory',
          })),
        };
      },
      deleteFile: (place: FilePlace) => void files.delete(find(addressOf(place)).uri),
      rmdir: (place: FilePlace) => {
        if (!within(place).length) throw new Error('Directory does not exist.');
        within(place).forEach((uri) => files.delete(uri));
      },
      writeFile: ({ data, ...place }: FilePlace & { data: string }) => {
        files.set(addressOf(place), data);
        return { uri: addressOf(place) };
      },
    },
    FileOpener: { open: ({ filePath }: { filePath: string }) => void find(filePath) },
    Share: {
      share: ({ files: shared = [] }: { files?: string[] }) => {
        // One unknown address refuses the whole share, while a share without files succeeds.
        shared.forEach(find);
        return { activityType: 'com.apple.UIKit.activity.Mail' };
      },
    },
  };
}
