import { DOCUMENT, Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { SignatureConstants } from '../../core/constants/signature-constants';
import { formatNow } from '../../core/helpers/dates';
import type { Stamp } from './stamp-choice';

const sizes = SignatureConstants.canvasAttributes;
/** In the proportions of the strip that the date is drawn into, so that it is not stretched. */
const dateCanvasWidth = 330;

type Layer = [image: CanvasImageSource, top: number, height: number];

/** Writes the signer's name and today's date under a signature. */
@Service()
export class Stamps {
  private readonly document = inject(DOCUMENT);

  /** Takes and gives PNG data URLs. */
  async combineCanvas(image: string, { date, name }: Stamp): Promise<string> {
    if (name && date) {
      return this.combine(image, sizes.combinedCanvasHeight, [
        [this.nameCanvas(name), sizes.dy2DnT, sizes.dh2DnT],
        [this.dateCanvas(), sizes.dy3DnT, sizes.dh3DnT],
      ]);
    }
    if (name) {
      const layer: Layer = [this.nameCanvas(name), sizes.dh1, sizes.dh2Name];
      return this.combine(image, sizes.nameCanvasHeight, [layer]);
    }
    if (!date) return image;
    const layer: Layer = [this.dateCanvas(), sizes.dh1, sizes.dh2Date];
    return this.combine(image, sizes.dateCanvasHeight, [layer]);
  }

  private async combine(image: string, height: number, stamps: Layer[]): Promise<string> {
    const signature = this.document.createElement('img');
    signature.src = image;
    await signature.decode();
    const pen = this.pen(sizes.width, height);
    const layers: Layer[] = [[signature, sizes.dy, sizes.dh1], ...stamps];
    for (const [layer, top, layerHeight] of layers) {
      pen.drawImage(layer, sizes.dx, top, sizes.dw, layerHeight);
    }
    return pen.canvas.toDataURL('image/png');
  }

  private nameCanvas(name: string): HTMLCanvasElement {
    return this.textCanvas(name, sizes.nameCanvasFont, sizes.nameCanvasOnlyWidth);
  }

  private dateCanvas(): HTMLCanvasElement {
    const today = formatNow(AppConstants.dateFormat.mdy);
    return this.textCanvas(today, sizes.dateCanvasFont, dateCanvasWidth);
  }

  /** A long text is narrowed, not cut. */
  private textCanvas(text: string, font: string, width: number): HTMLCanvasElement {
    const pen = this.pen(width, sizes.nameCanvasOnlyHeight);
    pen.font = font;
    pen.fillText(text, sizes.fillTextX, sizes.fillTextY, width - sizes.fillTextX);
    return pen.canvas;
  }

  private pen(width: number, height: number): CanvasRenderingContext2D {
    const canvas = Object.assign(this.document.createElement('canvas'), { width, height });
    return canvas.getContext('2d')!;
  }
}
