/*
 * Shows the members who are away or have left a message, one section each, as the content of a
 * modal. The absences arrive ready-made through the input; a section falls back to a standard text
 * where there is no message and leaves out times that aren't set. Colour tells those who are away
 * from those who only left a word.
 */
import { Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { formatDate } from '../../core/helpers/dates';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import type { Absence } from './absences';

@Component({
  selector: 'app-out-of-office-list',
  imports: [HeaderPlainComponent, IonContent, TranslatePipe],
  template: `
    <app-header-plain
      headerTitle="LABELS.OUT_OF_OFFICE_TITLE"
      type="rightCloseIcon"
      (close)="goBack()"
    />
    <ion-content>
      <p class="note">{{ 'LABELS.OUT_OF_OFFICE_INFO' | translate }}</p>
      @for (user of oooUsers(); track user.userId) {
        <section [class.away]="user.isAway">
          <h2>{{ user.displayName }}</h2>
          <p>{{ user.message || 'LABELS.OUT_OF_OFFICE' | translate }}</p>
          @if (user.startDateTime; as start) {
            <div>{{ 'LABELS.START_DATE' | translate }} : {{ shownTime(start) }}</div>
          }
          @if (user.endDateTime; as end) {
            <div>{{ 'LABELS.END_DATE' | translate }} : {{ shownTime(end) }}</div>
          }
        </section>
      }
    </ion-content>
  `,
  styles: `
    @use 'line-icon' as *;
    @use './colours';

    .note {
      display: flex;
      justify-content: flex-end;
      gap: 4px;
      margin: 12px 16px;
      color: var(--vorabel-text-secondary);
      font-size: 0.875rem;

      &::before {
        @include line-icon('M12 3a9 9 0 1 0 .01 0M12 8v5M12 16h.01', 18px);
      }
    }

    section {
      margin: 12px 16px;
      padding: 12px 16px;
      border-radius: 12px;
      background: colours.$word-only;
      overflow-wrap: anywhere;

      &.away {
        background: colours.$away;
      }

      h2 {
        margin: 0;
        font-size: 1rem;
        font-weight: 600;
      }

      p {
        margin: 4px 0;
      }

      div {
        font-size: 0.875rem;
      }
    }
  `,
})
export class OutOfOfficeList {
  /**
   * Filled from the componentProps of the call that opens the modal, so it holds the absences of
   * that moment. The template tracks sections by userId, which must therefore be unique;
   * absencesOf sees to that by merging a user's rows.
   */
  readonly oooUsers = input<readonly Absence[]>([]);

  private readonly modals = inject(Modals);

  protected shownTime(time: string): string {
    return formatDate(time, 'MM/DD/YYYY hh:mm A');
  }

  protected goBack(): void {
    // Not awaited, since nothing here follows on the closing.
    void this.modals.close('');
  }
}
