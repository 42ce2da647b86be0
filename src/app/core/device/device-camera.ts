import { Service } from '@angular/core';
import { readPhoneFile, unlessCancelled } from './chosen-file';

export interface PhotoRequest {
  source: 'camera' | 'library';
  /** 0 to 100 */
  quality: number;
  /** The photo is shrunk to fit, with its proportions kept. */
  width: number;
  height: number;
}

export interface Photo {
  data: Blob;
  /** Such as "jpeg". */
  format: string;
}

/** The phone's camera and photo library. In a browser, pages use a file input. */
@Service()
export class DeviceCamera {
  /** Nothing when the user backs out. Throws when the phone refuses. */
  async takePhoto({ source, quality, width, height }: PhotoRequest): Promise<Photo | undefined> {
    const { Camera } = await import('@capacitor/camera');
    const options = {
      quality,
      targetWidth: width,
      targetHeight: height,
      editable: 'no',
      includeMetadata: true,
    } as const;
    const photo =
      source === 'camera'
        ? await unlessCancelled(Camera.takePhoto(options))
        : (await unlessCancelled(Camera.chooseFromGallery(options)))?.results.at(0);
    if (!photo) return undefined;
    return { data: await readPhoneFile(photo.webPath), format: photo.metadata?.format ?? 'jpeg' };
  }
}
