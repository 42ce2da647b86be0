import { formatWallTime } from '../../core/helpers/date-patterns';
import type { Translate } from './visit-news';

const named = 3;

/** The first days by name, and how many more there are. */
export function listedDays(walls: readonly number[], translate: Translate): string {
  const days = walls
    .slice(0, named)
    .map((wall) => formatWallTime(wall, 'MM/DD/YYYY'))
    .join(', ');
  const count = walls.length - named;
  return count > 0 ? translate('LABELS.DAYS_AND_MORE', { days, count }) : days;
}
