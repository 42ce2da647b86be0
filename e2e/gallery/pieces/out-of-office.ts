/*
 * Shows an avatar with four kinds of out-of-office data: away now, away later with no end given, a
 * message without being away, and no data at all. The times are reckoned from the moment the code
 * runs, so the cases keep their meaning on any day.
 */
import { Component } from '@angular/core';
import { OutOfOfficeStatusDirective } from '../../../src/app/shared-ui/out-of-office-status/out-of-office-status-directive';
import type { GalleryStates } from '../state';

/**
 * A day has 86,400,000 ms. Negative days lie in the past, so -1 and 1 put the present in the
 * middle of the absence.
 */
const fromNow = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
const away = { isOutOfOffice: true, message: 'Back on Monday' };

@Component({
  imports: [OutOfOfficeStatusDirective],
  template: `
    @for (person of people; track person.name) {
      <p>
        <span>
          <img outOfOfficeStatus src="assets/images/no-avatar.png" alt="" [oooInfo]="person.info" />
        </span>
        {{ person.name }}
      </p>
    }
  `,
  styles: `
    p {
      display: flex;
      align-items: center;
      gap: 12px;
      margin: 16px;
    }
    img {
      display: block;
      width: 44px;
      border-radius: 50%;
    }
  `,
})
class People {
  protected readonly people = [
    { name: 'Away', info: { ...away, startDateTime: fromNow(-1), endDateTime: fromNow(1) } },
    { name: 'Away from next week', info: { ...away, startDateTime: fromNow(7) } },
    { name: 'Left a word', info: { isOutOfOffice: false, message: 'In surgery until noon' } },
    { name: 'Here', info: null },
  ];
}

export const states: GalleryStates = { people: { component: People } };
