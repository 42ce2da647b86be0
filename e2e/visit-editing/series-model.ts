const dayMs = 86_400_000;

/** What holds for the visits of a series, or for its availability. */
export interface Plan {
  /** HH:mm */
  time: string;
  minutes: number;
  staffIds: number[];
  status: string;
  address?: string;
}

export interface Rule {
  /** 0 is Sunday. */
  weekdays: number[];
  /** YYYY-MM-DD */
  first: string;
  last: string;
}

export function daysLater(date: string, count: number): string {
  return new Date(Date.parse(date) + count * dayMs).toISOString().slice(0, 10);
}

export const lineOf = (date: string, { time, minutes, staffIds, status, address }: Plan) =>
  [`${date} ${time}`, `${minutes} min`, staffIds.join('+'), status, address].join(', ');

/**
 * The days that a weekly series must have after all that was done to it, by nothing but the meaning of
 * each deed: none of the rules of the app or of its servers is asked.
 */
export class SeriesModel {
  private readonly changes: { from: string; change: Partial<Plan> }[] = [];
  private readonly days = new Map<string, (Partial<Plan> & { date?: string }) | 'deleted'>();

  constructor(
    private rule: Rule,
    private readonly plan: Plan,
  ) {}

  /** All from a day on. */
  from(from: string, change: Partial<Plan>): void {
    this.changes.push({ from, change });
  }

  /** One day, which keeps what it was given when all others change. */
  on(day: string, change: (Partial<Plan> & { date?: string }) | 'deleted'): void {
    this.days.set(day, change);
  }

  end(last: string): void {
    this.rule = { ...this.rule, last };
  }

  lines(): string[] {
    const { weekdays, first, last } = this.rule;
    const lines: string[] = [];
    for (let day = first; day <= last; day = daysLater(day, 1)) {
      const single = this.days.get(day);
      if (!weekdays.includes(new Date(day).getUTCDay()) || single === 'deleted') continue;
      const all = this.changes.filter(({ from }) => from <= day).map(({ change }) => change);
      const { date = day, ...own } = single ?? {};
      lines.push(lineOf(date, Object.assign({}, this.plan, ...all, own) as Plan));
    }
    return lines.sort();
  }
}
