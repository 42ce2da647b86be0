import { CoreActivities } from '../constants/core-activities';

export interface VisitedPage {
  /** The route's data, its title translated. */
  data: Record<string, unknown> & { title?: string };
  url: string;
}

/** A page that comes again keeps its place and takes the newer data. */
export function withPage(history: readonly VisitedPage[], page: VisitedPage): VisitedPage[] {
  const known = history.findIndex(({ url }) => url === page.url);
  return known < 0 ? [...history, page] : history.with(known, page);
}

/** The last two pages of the history as the activity log words them. */
export function describeLastPages(history: readonly VisitedPage[]): {
  previousPage: string;
  currentPage: string;
} {
  const [current, previous] = [history.at(-1), history.at(-2)];
  if (!current) return { previousPage: '', currentPage: '' };
  return {
    previousPage: previous ? describe(previous) : CoreActivities.start,
    currentPage: describe(current),
  };
}

function describe({ data, url }: VisitedPage): string {
  return `${data.title ?? ''} (${url})`;
}
