/*
 * Draws an icon over the lower right corner of the nearest positioned ancestor. The inputs feed
 * bindings on the host element, while the template stays fixed. The status directive creates the
 * badge beside the avatar and gives the parent the class that the second style rule positions.
 */
import { Component, ViewEncapsulation, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { removeCircle } from 'ionicons/icons';

/** The sign on an avatar's corner. */
@Component({
  selector: 'app-out-of-office-badge',
  imports: [IonIcon],
  template: `<ion-icon name="remove-circle" aria-hidden="true" />`,
  styles: `
    app-out-of-office-badge {
      position: absolute;
      right: -2px;
      bottom: -2px;
      display: flex;
      border-radius: 50%;
      background: var(--vorabel-card);
      font-size: 16px;
    }
    /* The corner meant is the one of the element around the avatar, if it has no place of its own. */
    :where(.out-of-office-place) {
      position: relative;
    }
  `,
  // It lays a rule on the element around it.
  encapsulation: ViewEncapsulation.None,
  host: {
    role: 'img',
    '[class]': 'customClass()',
    '[style.color]': 'color()',
    '[title]': 'message()',
    '[attr.aria-label]': 'message()',
  },
})
export class OutOfOfficeBadgeComponent {
  readonly customClass = input('');
  readonly color = input('');
  /**
   * Serves as tooltip and as accessible name, since the icon itself is hidden from screen readers.
   */
  readonly message = input('');

  constructor() {
    addIcons({ removeCircle });
  }
}
