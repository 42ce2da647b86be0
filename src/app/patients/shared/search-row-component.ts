import {
  ChangeDetectorRef,
  Component,
  ElementRef,
  inject,
  input,
  model,
  output,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** A hint above a list that turns into a search field. Typing alone searches nothing. */
@Component({
  selector: 'app-search-row',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './search-row-component.html',
  styleUrl: './search-row-component.scss',
})
export class SearchRowComponent {
  /** A translation key. */
  readonly hint = input.required<string>();
  readonly isSearch = model(false);
  readonly searchText = model('');
  /** The text to search for; empty when the field was closed. */
  readonly searched = output<string>();

  private readonly changes = inject(ChangeDetectorRef);
  private readonly field = viewChild<ElementRef<HTMLElement>>('field');
  private readonly opener = viewChild.required<ElementRef<HTMLElement>>('opener');

  protected submit(event: Event): void {
    event.preventDefault();
    if (this.isSearch()) return this.searched.emit(this.searchText());
    this.isSearch.set(true);
    // Phones open their keyboard only for a focus that comes with the tap.
    this.changes.detectChanges();
    this.field()?.nativeElement.focus();
  }

  protected close(): void {
    this.isSearch.set(false);
    this.searchText.set('');
    this.opener().nativeElement.focus();
    this.searched.emit('');
  }
}
