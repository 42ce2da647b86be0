import { Refusal } from './route';

const pngStart = '89504e470d0a1a0a';

/** The bytes of a signature that came in base64. Anything but a readable PNG is refused. */
export async function signaturePng(base64: string): Promise<Buffer> {
  const { loadImage } = await import('@napi-rs/canvas');
  const bytes = Buffer.from(base64, 'base64');
  const isPng = bytes.toString('hex', 0, 8) === pngStart;
  const image = isPng ? await loadImage(bytes).catch(() => undefined) : undefined;
  if (!image?.width) throw new Refusal(400, 'A signature must be a PNG picture.');
  return bytes;
}
