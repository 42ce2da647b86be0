import { AppConstants } from '../constants/app-constants';

export interface ImageResizeRequest {
  /** Image data without the data-URL prefix. */
  base64: string;
  maxWidth: number;
  maxHeight: number;
  /** 0 to 100 */
  quality: number;
}

/** Shrinks to the limits with the proportions kept; never enlarges. */
export function fitWithin(
  width: number,
  height: number,
  maxWidth: number,
  maxHeight: number,
): { width: number; height: number } {
  const scale = Math.min(1, maxWidth / width, maxHeight / height);
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

function loadImage(address: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    image.onload = () => resolve(image);
    image.onerror = () => reject(new Error('The image cannot be read'));
    image.src = address;
  });
}

/** Gives JPEG data without prefix, or the data as it came when the image can't be drawn. */
export async function resizeBase64Image(request: ImageResizeRequest): Promise<string> {
  const { base64, maxWidth, maxHeight, quality } = request;
  const prefix = AppConstants.base64Prefix;
  try {
    const image = await loadImage(prefix + base64);
    const { width, height } = fitWithin(image.width, image.height, maxWidth, maxHeight);
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    const surface = canvas.getContext('2d');
    if (!surface) return base64;
    // JPEG knows no transparency and would turn it black.
    surface.fillStyle = '#fff';
    surface.fillRect(0, 0, width, height);
    surface.drawImage(image, 0, 0, width, height);
    const result = canvas.toDataURL(AppConstants.extToMimes.jpeg, quality / 100);
    // A surface beyond the device's limits gives an empty address.
    return result.startsWith(prefix) ? result.slice(prefix.length) : base64;
  } catch {
    return base64;
  }
}
