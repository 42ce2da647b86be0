/*
 * Turns what the phone's devices deliver into `File` objects with a name and a MIME type, so that
 * later steps needn't know the source. Camera and picker errors end silently in an empty list,
 * whereas the scanner shows a message when permission is refused or something fails. Photos and
 * scanned pages share the same size and quality limits.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { DeviceCamera } from '../../core/device/device-camera';
import { DeviceFilePicker } from '../../core/device/device-file-picker';
import { DeviceScanner } from '../../core/device/device-scanner';
import { VideoCallPermissionService } from '../../core/device/video-call-permission-service';
import { fromBase64 } from '../../core/helpers/base64';
import { resizeBase64Image } from '../../core/helpers/images';
import { Failures } from '../../core/ui/failures';
import { afterLastDot } from './file-rules';

/** Enough to read a sheet of paper, and small enough for a weak network. */
const photo = { width: 800, height: 1100, quality: 80 };
const maxScanPages = 5;
const mimes: Partial<Record<string, string>> = AppConstants.extToMimes;

/** Files from the phone's camera, scanner and pickers; none when the user backs out. */
@Service()
export class PhoneSources {
  private readonly camera = inject(DeviceCamera);
  private readonly failures = inject(Failures);
  private readonly permissions = inject(VideoCallPermissionService);
  private readonly picker = inject(DeviceFilePicker);
  private readonly scanner = inject(DeviceScanner);

  async takePicture(source: 'camera' | 'library'): Promise<File[]> {
    // A rejection is treated like backing out, so neither gets a message.
    const taken = await this.camera.takePhoto({ source, ...photo }).catch(() => undefined);
    return taken ? [getFileFromCap(taken.data, taken.format, 0)] : [];
  }

  async openScanner(): Promise<File[]> {
    try {
      if (!(await this.permissions.checkCameraPermission())) {
        this.failures.show('MESSAGES.CAMERA_REFUSED');
        return [];
      }
      // `Promise.all` keeps the order of the pages, which the index in their names relies on. If
      // one page can't be shrunk, the whole scan fails.
      const pages = await Promise.all((await this.scanner.scan(maxScanPages)).map(shrink));
      // In second 1000, the first two pages are named 100000.jpeg and 100001.jpeg. The factor of
      // 100 keeps the numbers of one second apart from those of the next.
      return pages.map((page, index) => getFileFromCap(page, 'jpeg', index));
    } catch {
      this.failures.show();
      return [];
    }
  }

  async uploadFileFromiCloud(): Promise<File[]> {
    const file = await this.picker.pickFile().catch(() => undefined);
    if (!file) return [];
    // Lowercased before the lookup, so that `Plan.PDF` is looked up as `pdf`. An extension without
    // an entry keeps the type that the picker gave.
    const name = file.name.toLowerCase();
    return [new File([file], name, { type: mimes[afterLastDot(name)] ?? file.type })];
  }
}

/**
 * Limits the page to the box in `photo` and decodes it, since a `File` made of the base64 text
 * would hold that text and not the image.
 */
async function shrink(base64: string): Promise<BlobPart> {
  const { width: maxWidth, height: maxHeight, quality } = photo;
  const small = await resizeBase64Image({ base64, maxWidth, maxHeight, quality });
  return fromBase64(small);
}

/** Named by the time, so that the pages of one scan get consecutive numbers. */
function getFileFromCap(data: BlobPart, format: string, index: number): File {
  const name = `${Math.floor(Date.now() / 1000) * 100 + index}.${format}`;
  return new File([data], name, { type: mimes[format] });
}
