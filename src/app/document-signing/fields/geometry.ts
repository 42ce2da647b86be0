import { AppConstants } from '../../core/constants/app-constants';
import {
  SignatureConstants,
  signatureDocumentPalette as sizes,
} from '../../core/constants/signature-constants';
import type { SignaturePaletteField } from './palette-field';

export interface Size {
  width: number;
  height: number;
}

export interface Box extends Size {
  left: number;
  top: number;
}

/** A page image on the screen. Its size is that without zoom: fields are enlarged with it. */
export interface ShownImage extends Size {
  naturalWidth: number;
  naturalHeight: number;
  windowWidth: number;
}

const { paletteSize } = SignatureConstants;
const narrowWindow = 480;

/** Converts a box between pixels of the page image and pixels of the screen, from its top left. */
export function getDocumentWidthAndHeight(box: Box, toScreen: boolean, image: ShownImage): Box {
  const [width, height] = image.naturalWidth
    ? [image.naturalWidth, image.naturalHeight]
    : [800, 1100];
  const x = toScreen ? image.width / width : width / image.width;
  const y = toScreen ? image.height / height : height / image.height;
  return {
    left: x * Math.max(box.left, 0),
    top: y * (box.top < 0 ? 2 : box.top),
    width: x * box.width,
    height: y * box.height,
  };
}

/** The length of a printed point in pixels of the page image, on paper of the usual width. */
export function printedPoint({ naturalWidth, naturalHeight }: ShownImage): number {
  const [short, long] = [612, 792];
  return naturalWidth / (naturalWidth > naturalHeight ? long : short);
}

export function getFontSize(height: number, { width }: Pick<ShownImage, 'width'>): number {
  const { minimumFont, maxFont, mobileMaxFontSize, fontSizeRation } = AppConstants.fontSize;
  const candidate = Math.trunc(height) - 5;
  const byWidth = width * fontSizeRation;
  let cap: number = maxFont;
  if (byWidth < maxFont) {
    cap = candidate <= mobileMaxFontSize ? mobileMaxFontSize : byWidth;
  }
  return candidate > cap ? cap : Math.max(candidate, minimumFont);
}

/** Where a field is drawn. Its top left is always exact; its size stays large enough to hit. */
export function screenBox(field: SignaturePaletteField, image: ShownImage): Box {
  const box = getDocumentWidthAndHeight(field.box, true, image);
  return { ...box, ...screenSize(field, box, image.windowWidth <= narrowWindow) };
}

function screenSize(
  { origin, paletteType, checkboxLabel }: SignaturePaletteField,
  { width, height }: Size,
  isNarrow: boolean,
): Size {
  const isCheckbox = paletteType === 'Checkbox';
  if (isCheckbox && !checkboxLabel) {
    const received = isNarrow ? paletteSize.responsiveCheckBox : paletteSize.checkboxLabelHeight;
    const side = origin === 'received' ? received : sizes.checkboxHeight - (isNarrow ? 32 : 30);
    return { width: side, height: side };
  }
  if (origin === 'hand') return { width, height };
  if (origin === 'template') {
    const least = isCheckbox ? paletteSize.responsiveCheckBox : sizes.minHeight;
    return {
      width: within(width, sizes.minWidth, sizes.maxWidthForText),
      height: within(height, least, sizes.maxHeightForText),
    };
  }
  const most = isCheckbox
    ? { width: sizes.signwidth, height: sizes.signheight }
    : { width: Number(paletteSize.maxWidth), height: Number(paletteSize.maxHeight) };
  return {
    width: within(width, isNarrow ? 0 : sizes.minWidth, most.width),
    height: within(height, sizes.minHeight, most.height),
  };
}

/** The size on the screen that a sender may give a field, nearest to the wanted one. */
export function allowedSize(field: SignaturePaletteField, wanted: Size, image: ShownImage): Size {
  const { left, top } = screenBox(field, image);
  const isSign = field.paletteType === 'Sign';
  const widest = isSign ? sizes.signwidth : Number(paletteSize.maxWidth);
  const highest = isSign ? sizes.signheight : sizes.resizeMaxHeightForText;
  const lowest = sizes.minHeight + (field.paletteType === 'Checkbox' ? 5 : 0);
  return {
    width: within(wanted.width, sizes.minWidth, Math.min(widest, image.width - left)),
    height: within(wanted.height, lowest, Math.min(highest, image.height - top)),
  };
}

/** The nearest place at which the whole box lies on the page. */
export function onPage(box: Box, image: Size): Box {
  return {
    ...box,
    left: within(box.left, 0, image.width - box.width),
    top: within(box.top, 0, image.height - box.height),
  };
}

function within(value: number, least: number, most: number): number {
  return Math.max(Math.min(value, most), least);
}
