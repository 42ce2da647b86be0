import type { Box } from '../fields/geometry';

export type Side = 'left' | 'right';

/** As in design-fields.scss. */
const buttonSize = 24;

/**
 * On which side each field has its remove button. On a phone the lines of a form lie closer
 * together than a button is high, so their buttons take turns.
 */
export function removeSides(boxes: readonly Box[]): Side[] {
  const taken: { x: number; y: number }[] = [];
  return boxes.map(({ left, top, width }) => {
    const isFree = (x: number) =>
      taken.every((other) => Math.hypot(other.x - x, other.y - top) >= buttonSize);
    const [atLeft, atRight] = [left - buttonSize, left + width];
    const goesLeft = !isFree(atRight) && atLeft >= 0 && isFree(atLeft);
    taken.push({ x: goesLeft ? atLeft : atRight, y: top });
    return goesLeft ? 'left' : 'right';
  });
}
