import { DOCUMENT, Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { formatNow } from '../../core/helpers/dates';
import type { Box, Size } from '../fields/geometry';
import type { Stamp } from './stamp-choice';
import { stampLayout } from './stamp-layout';

/** Pixels a pixel of the page image, so that print stays sharp. */
const sharpness = 2;
const fontFamily = 'arial, sans-serif';

/** Fits a drawn signature to its field, with the signer's name and today's date where wanted. */
@Service()
export class Stamps {
  private readonly document = inject(DOCUMENT);

  /**
   * Takes and gives PNG data URLs.
   *
   * @param field its size on the page image
   * @param point the length of a printed point on the page image
   */
  async combineCanvas(
    image: string,
    { date, name }: Stamp,
    field: Size,
    point: number,
  ): Promise<string> {
    const drawing = await this.trimmed(image);
    const today = formatNow(AppConstants.dateFormat.mdy);
    const words = [...(name ? [name] : []), ...(date ? [today] : [])];
    if (!words.length) return drawing.toDataURL('image/png');

    const pen = this.pen({ width: field.width * sharpness, height: field.height * sharpness });
    pen.font = `bold 100px ${fontFamily}`;
    const widthOf = (text: string) => pen.measureText(text).width / 100;
    const layout = stampLayout(pen.canvas, words, point * sharpness, widthOf);
    const { left, top, width, height } = layout.drawing;
    const scale = Math.min(width / drawing.width, height / drawing.height);
    pen.drawImage(drawing, left, top, drawing.width * scale, drawing.height * scale);
    pen.font = `bold ${layout.fontSize}px ${fontFamily}`;
    for (const line of layout.lines) pen.fillText(line.text, line.left, line.top, layout.lineWidth);
    return pen.canvas.toDataURL('image/png');
  }

  /** People draw small on a large pad, and the empty margins would make it smaller still. */
  private async trimmed(source: string): Promise<HTMLCanvasElement> {
    const image = this.document.createElement('img');
    image.src = source;
    await image.decode();
    const whole = this.pen({ width: image.naturalWidth, height: image.naturalHeight });
    whole.drawImage(image, 0, 0);
    const { width, height } = whole.canvas;
    const ink = inkOf(whole.getImageData(0, 0, width, height));
    if (!ink) return whole.canvas;
    const cut = this.pen(ink);
    cut.drawImage(whole.canvas, -ink.left, -ink.top);
    return cut.canvas;
  }

  private pen({ width, height }: Size): CanvasRenderingContext2D {
    const canvas = this.document.createElement('canvas');
    Object.assign(canvas, { width: Math.ceil(width), height: Math.ceil(height) });
    return canvas.getContext('2d')!;
  }
}

/** The box around all that isn't transparent or white; nothing for an empty picture. */
function inkOf({ data, width, height }: ImageData): Box | undefined {
  let [left, top, right, bottom] = [width, height, -1, -1];
  for (let pixel = 0; pixel < width * height; pixel++) {
    const at = pixel * 4;
    if (data[at + 3] < 16 || Math.min(data[at], data[at + 1], data[at + 2]) > 240) continue;
    const [x, y] = [pixel % width, Math.floor(pixel / width)];
    [left, right] = [Math.min(left, x), Math.max(right, x)];
    [top, bottom] = [Math.min(top, y), Math.max(bottom, y)];
  }
  return right < 0 ? undefined : { left, top, width: right - left + 1, height: bottom - top + 1 };
}
