import { Component, ElementRef, afterRenderEffect, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  chevronDown,
  close,
  peopleOutline,
  personCircleOutline,
  pricetagOutline,
} from 'ionicons/icons';
import { TranslatePipe } from '../../core/ui/translate-pipe';

export interface ChosenRecipient {
  id: number | string;
  displayName: string;
  isUserTag?: boolean;
  isAlternateContact?: boolean;
}

/** Who is chosen so far. It only says whom the user takes off the list; the page has the list. */
@Component({
  selector: 'app-accordion-chips',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './accordion-chips-component.html',
  styleUrl: './accordion-chips-component.scss',
})
export class AccordionChipsComponent<Recipient extends ChosenRecipient = ChosenRecipient> {
  readonly items = input<readonly Recipient[]>([]);
  readonly headerLabel = input('LABELS.SELECTED_RECIPIENTS');
  readonly showCount = input(true);
  /** Beyond this height the chips scroll. */
  readonly maxHeight = input('150px');
  readonly chipIdPrefix = input('chip');
  readonly removeItem = output<{ item: Recipient; index: number }>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private removed?: number;

  constructor() {
    addIcons({ chevronDown, close, peopleOutline, personCircleOutline, pricetagOutline });
    afterRenderEffect(() => {
      this.items();
      this.keepFocus();
    });
  }

  protected iconOf({ isUserTag, isAlternateContact }: Recipient): string {
    if (isUserTag) return 'pricetag-outline';
    return isAlternateContact ? 'people-outline' : 'person-circle-outline';
  }

  protected remove(item: Recipient, index: number): void {
    this.removed = index;
    this.removeItem.emit({ item, index });
  }

  /** The button that had the focus went with its chip: the next one takes over, or the title. */
  private keepFocus(): void {
    const { removed } = this;
    this.removed = undefined;
    if (removed === undefined || document.activeElement !== document.body) return;
    const buttons = [...this.host.querySelectorAll('button')];
    (buttons[removed] ?? buttons.at(-1) ?? this.host.querySelector('summary'))?.focus();
  }
}
