import {
  getDocumentWidthAndHeight,
  screenBox,
  type Box,
  type ShownImage,
  type Size,
} from '../fields/geometry';
import type { Fields, SignaturePaletteField } from '../fields/palette-field';

/** Room for the handles of both neighbours. */
const gap = 16;

/** The wanted place for a new field or, where that is taken, the next one below or beside it. */
export function freePlace(wanted: Box, taken: readonly Box[], page: Size): Box {
  const [right, down] = [wanted.width + gap, wanted.height + gap];
  const lefts = steps(wanted.left, right, page.width - wanted.width);
  const tops = steps(wanted.top, down, page.height - wanted.height);
  const places = lefts.flatMap((left) => tops.map((top) => ({ ...wanted, left, top })));
  return places.find((place) => !taken.some((box) => overlap(place, box))) ?? wanted;
}

export function inFreePlace(
  field: SignaturePaletteField,
  placed: Fields,
  image: ShownImage,
): SignaturePaletteField {
  const taken = placed.filter(({ page }) => page === field.page);
  const boxes = taken.map((one) => screenBox(one, image));
  const place = freePlace(screenBox(field, image), boxes, image);
  const { left, top } = getDocumentWidthAndHeight(place, false, image);
  return { ...field, box: { ...field.box, left, top } };
}

/** From the start to the end, and then what lies before the start. */
function steps(start: number, step: number, end: number): number[] {
  const first = start - Math.floor(start / step) * step;
  const all = Array.from(
    { length: Math.max(Math.floor((end - first) / step) + 1, 1) },
    (_, index) => first + index * step,
  );
  return [...all.filter((one) => one >= start), ...all.filter((one) => one < start)];
}

function overlap(one: Box, other: Box): boolean {
  return (
    one.left < other.left + other.width &&
    other.left < one.left + one.width &&
    one.top < other.top + other.height &&
    other.top < one.top + one.height
  );
}
