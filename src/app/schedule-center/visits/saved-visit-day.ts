import { Service } from '@angular/core';

interface Day {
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
  private day?: Day;

  keep(day: Day): void {
    this.day = day;
  }

  /** Only once: from then on the calendar stays where its user leads it. */
  take(): Day | undefined {
    const { day } = this;
    this.day = undefined;
    return day;
  }
}
