/*
 * Shows the lines of a people chooser and reports taps to its parent. The parent supplies the
 * loaded list and the lines made from it; this class loads nothing itself, and sends a tapped line
 * out through `chosen`. `peopleTitle` stands apart from the component and maps a kind of person to
 * the translation key of a chooser's title.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { UserService } from '../../core/people/user-service';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import {
  ListStateComponent,
  type ShownList,
} from '../../shared-ui/paged-list/list-state-component';
import type { PersonLine } from './person-lines';

export function peopleTitle(kind: string): string {
  if (kind === AppConstants.patientValue) return 'TITLES.CHOOSE_ASSOCIATED_PATIENT';
  if (kind === AppConstants.associate) return 'TITLES.CHOOSE_DELEGATED_STAFF';
  return 'TITLES.CHOOSE_RECIPIENTS';
}

/** The people that a chooser has found, or why there are none. */
@Component({
  selector: 'app-people-list',
  imports: [ListStateComponent, TranslatePipe],
  templateUrl: './people-list-component.html',
  styleUrl: './people-list-component.scss',
})
export class PeopleListComponent {
  readonly list = input.required<ShownList>();
  readonly lines = input.required<readonly PersonLine[]>();
  readonly searchText = input('');
  readonly offersPatient = input(false);
  readonly loadsOnScroll = input(true);
  readonly chosen = output<PersonLine>();
  readonly addPatient = output();

  private readonly common = inject(CommonService);
  private readonly users = inject(UserService);

  protected readonly emptyText = computed(() =>
    this.users.showCommonMessage(this.offersPatient(), this.searchText()),
  );
  /**
   * True when people were loaded but none became a line, which is a different case from a search
   * that found nobody.
   */
  protected readonly isFilteredAway = computed(
    () => this.lines().length === 0 && this.list().rows().length > 0,
  );

  /**
   * An unreachable person is answered with a toast and a heading with nothing, so `tap` emits open
   * lines alone.
   */
  protected tap(line: PersonLine): void {
    if (line.state === 'open') this.chosen.emit(line);
    if (line.state === 'unreachable') {
      this.common.showToast({ message: 'ERROR_MESSAGES.USER_CANT_BE_SELECTED', color: 'dark' });
    }
  }
}
