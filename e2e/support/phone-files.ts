import type { PhonePlugins } from './phone-plugins';

interface FilePlace {
  path: string;
  directory: string;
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
      readdir: (place: FilePlace) => ({ files: within(place) }),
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
        shared.forEach(find);
        return { activityType: 'com.apple.UIKit.activity.Mail' };
      },
    },
  };
}
