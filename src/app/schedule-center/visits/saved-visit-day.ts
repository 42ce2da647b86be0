import { Service } from '@angular/core';

export interface VisitDay {
  /** YYYY-MM-DD and HH:mm, on the clocks of the visit's zone. */
  date: string;
  time: string;
  timeZone: string;
  /** Whether "my visits" shows it to the user. */
  isOwn: boolean;
}

/** Where the calendar finds the visit that was just saved. */
@Service()
export class SavedVisitDay {
  private day?: VisitDay;

  keep(day: VisitDay): void {
    this.day = day;
  }

  /** Only once: from then on the calendar stays where its user leads it. */
  take(): VisitDay | undefined {
    const { day } = this;
    this.day = undefined;
    return day;
  }
}
