/*
 * Draws a button for each entry it is given and closes its popover with the user's choice. Most
 * entries close it at once; the one for thread types first asks in a second popover and sends the
 * ids along. No filter is changed here: whoever opened the menu gets a FilterMenuChoice and works
 * out the new value.
 */
import { Component, ViewEncapsulation, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  at,
  chatboxOutline,
  chatbubblesOutline,
  checkmark,
  chevronForward,
  mailOutline,
  mailUnreadOutline,
  pricetags,
  pricetagsOutline,
} from 'ionicons/icons';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { FilterMenuEntry } from './filter-menu-entries';
import { priorityIcons } from './message-marks';
import { ThreadTypeMenuComponent } from './thread-type-menu-component';

/**
 * The ids are tied to the one name that has them, so code that has checked for 'threadTypes' can
 * read them without another test, and a choice of that name cannot be built without them.
 */
export type FilterMenuChoice =
  | { name: Exclude<FilterMenuEntry['name'], 'threadTypes'> }
  | { name: 'threadTypes'; threadTypes: readonly number[] };

/** The kinds of message filter, in a popover that closes with the chosen one. */
@Component({
  selector: 'app-filter-menu',
  imports: [IonIcon, TranslatePipe],
  template: `
    @for (entry of entries(); track entry.name) {
      <button type="button" [attr.aria-pressed]="entry.isOn" (click)="choose(entry, $event)">
        @if (entry.icon) {
          <ion-icon [name]="entry.icon" [class]="entry.colour" aria-hidden="true" />
        } @else {
          <ion-icon
            src="assets/icon/material-svg/filter_sort.svg"
            [class]="entry.colour"
            aria-hidden="true"
          />
        }
        <span>{{ entry.label | translate }}</span>
        @if (entry.isOn) {
          <ion-icon name="checkmark" aria-hidden="true" />
        }
        @if (entry.name === 'threadTypes') {
          <ion-icon class="more" name="chevron-forward" aria-hidden="true" />
        }
      </button>
    }
  `,
  styleUrl: './filter-menu-component.scss',
  // The popovers around it and around the types need a width of their own.
  encapsulation: ViewEncapsulation.None,
})
export class FilterMenuComponent {
  readonly entries = input.required<readonly FilterMenuEntry[]>();
  /**
   * Ids that are chosen at present, passed on as the starting selection of the second popover.
   */
  readonly threadTypes = input.required<readonly number[]>();

  private readonly modals = inject(Modals);
  private readonly texts = inject(TextService);

  constructor() {
    // Entries name their icons by plain strings, so the compiler does not notice one that is
    // missing here. Ionicons also registers camel case keys in kebab case: chatboxOutline serves
    // 'chatbox-outline'.
    addIcons({
      ...priorityIcons,
      at,
      chatboxOutline,
      chatbubblesOutline,
      checkmark,
      chevronForward,
      mailOutline,
      mailUnreadOutline,
      pricetags,
      pricetagsOutline,
    });
  }

  /**
   * The click event goes along to the second popover so that it can open beside the pressed
   * button, while this menu stays open beneath it.
   */
  protected async choose({ name, label }: FilterMenuEntry, event: Event): Promise<void> {
    if (name !== 'threadTypes') return this.close({ name });
    const types = await this.modals.askInPopover<readonly number[]>({
      component: ThreadTypeMenuComponent,
      componentProps: { selected: this.threadTypes() },
      cssClass: ['message-filter-menu', 'thread-type-menu'],
      label,
      mode: 'ios',
      side: 'end',
      alignment: 'start',
      arrow: false,
      event,
    });
    // Without an answer this menu stays open for another choice. An empty list is truthy and
    // therefore counts as an answer: it closes the menu and clears the types.
    if (types) await this.close({ name, threadTypes: types });
  }

  private async close(choice: FilterMenuChoice): Promise<void> {
    await this.modals.closePopover(choice);
  }
}
