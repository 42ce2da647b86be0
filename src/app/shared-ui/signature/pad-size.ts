import { documentConstants } from '../../core/constants/document-constants';

const { canvasWidth, canvasHeight, maxCanvasWidth } = documentConstants.canVasHeightAndWidth;

export interface Size {
  width: number;
  height: number;
}

/** The drawing surface for a window, with room left for the header and the Clear button. */
export function padSize(window: Size, device: 'phone' | 'tablet' | 'browser'): Size {
  const width = window.width - 40;
  if (device === 'phone') return { width, height: Math.max(window.height - 150, canvasHeight) };
  const widest = device === 'tablet' ? canvasWidth : maxCanvasWidth;
  return { width: Math.min(width, widest), height: canvasHeight };
}
