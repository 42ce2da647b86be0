export interface Obstacle {
  top: number;
  bottom: number;
  /** How bad it would be to cover it. */
  weight: number;
}

interface Room {
  top: number;
  bottom: number;
}

const stepPx = 8;
const gapPx = 4;

/**
 * The top edge of a box of this height where it covers least. The topmost such place is taken, but a
 * box that already has one as good stays there.
 */
export function clearPlace(
  height: number,
  room: Room,
  obstacles: readonly Obstacle[],
  current?: number,
): number {
  const cost = (top: number) =>
    obstacles
      .filter((each) => each.top < top + height + gapPx && each.bottom > top - gapPx)
      .reduce((sum, { weight }) => sum + weight, 0);

  const lowest = Math.max(room.top, room.bottom - height);
  const isPossible = current !== undefined && current >= room.top && current <= lowest;
  let best = isPossible ? current : room.top;
  for (let top = room.top; top <= lowest; top += stepPx) {
    if (cost(top) < cost(best)) best = top;
  }
  return best;
}
