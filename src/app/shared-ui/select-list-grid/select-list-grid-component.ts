import { Component, input, output, signal } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** The heading of a list, with the choice between rows and tiles. */
@Component({
  selector: 'app-select-list-grid',
  imports: [TranslatePipe],
  templateUrl: './select-list-grid-component.html',
  styleUrl: './select-list-grid-component.scss',
})
export class SelectListGridComponent {
  /** A translation key. */
  readonly subHead = input<string>();
  /** Pages give the number of their rows: without any there is nothing to choose. */
  readonly showIcons = input<boolean | number | undefined>(true);
  /** True for the list, false for tiles. */
  readonly viewType = output<boolean>();

  protected readonly isList = signal(true);

  protected choose(isList: boolean): void {
    this.isList.set(isList);
    this.viewType.emit(isList);
  }
}
