import { Service } from '@angular/core';
import { readPhoneFile, unlessCancelled } from './chosen-file';

/** The phone's document picker. In a browser, pages use a file input. */
@Service()
export class DeviceFilePicker {
  /** One file of any type; nothing when the user backs out. Throws when it can't be read. */
  async pickFile(): Promise<File | undefined> {
    const { FilePicker } = await import('@capawesome/capacitor-file-picker');
    const picked = (await unlessCancelled(FilePicker.pickFiles({ limit: 1 })))?.files.at(0);
    if (!picked) return undefined;
    return new File([await readPhoneFile(picked.webPath)], picked.name, { type: picked.mimeType });
  }
}
