/*
 * Answers for the plugins that bring photos, files and scans into the app, all with fixed data.
 * Photos and picked files come as data URLs, so the page can load them without a file on the
 * phone.
 */
import type { PhonePlugins } from './phone-plugins';

const onePixel =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

/** An answer of `Camera.takePhoto`. */
export function takenPhoto(base64 = onePixel, format = 'png') {
  return { webPath: `data:image/${format};base64,${base64}`, metadata: { format } };
}

/** An answer of `FilePicker.pickFiles`. */
export function pickedFile(name: string, mimeType: string, bytes: Buffer) {
  const webPath = `data:${mimeType};base64,${bytes.toString('base64')}`;
  // `size` counts the raw bytes and not the longer base64 text: the 8 bytes of `%PDF-1.4` become
  // 12 characters in `webPath`.
  return { files: [{ name, mimeType, size: bytes.length, webPath }] };
}

/** Camera, microphone, pickers, clipboard and screen, of an owner who allows all when asked. */
export function phoneMedia(): PhonePlugins {
  let camera = 'prompt';
  let recordAudio = 'prompt';
  return {
    Camera: {
      checkPermissions: () => ({ camera }),
      // The assignment stores the grant and answers with it, so a later `checkPermissions` says
      // `granted` as well.
      requestPermissions: () => ({ camera: (camera = 'granted') }),
      takePhoto: () => takenPhoto(),
      chooseFromGallery: () => ({ results: [takenPhoto()] }),
    },
    CapacitorAudioRecorder: {
      checkPermissions: () => ({ recordAudio }),
      requestPermissions: () => ({ recordAudio: (recordAudio = 'granted') }),
    },
    Clipboard: { write: () => undefined },
    DocumentScanner: { scanDocument: () => ({ status: 'success', scannedImages: [onePixel] }) },
    FilePicker: {
      pickFiles: () => pickedFile('Care plan.pdf', 'application/pdf', Buffer.from('%PDF-1.4')),
    },
    Keyboard: {},
    ScreenOrientation: { lock: () => undefined, unlock: () => undefined },
  };
}
