import { Service, inject } from '@angular/core';
import type { Id } from '../../core/helpers/ids';
import { Pickers } from '../../schedule-center';
import type { AvailabilityConfig } from './staffing/staffing-rules';
import {
  type StaffChoice,
  ViewAvailabilityCalendarComponent,
} from './staffing/view-availability-calendar-component';

export interface StaffingQuestion {
  availabilityConfig: AvailabilityConfig;
  /** Who is assigned now; the ids joined by ", ". */
  clinicianId: string;
  patientID?: Id | null;
  patientSiteId?: Id | null;
  visitKey?: string;
}

/** Lets the scheduler pick somebody by their availability; answers nothing when nobody was picked. */
@Service()
export class StaffingView {
  private readonly pickers = inject(Pickers);

  open(question: StaffingQuestion): Promise<StaffChoice | undefined> {
    const title = 'TITLES.VIEW_AVAILABILITY_CALENDAR';
    return this.pickers.open(ViewAvailabilityCalendarComponent, question, title);
  }
}
