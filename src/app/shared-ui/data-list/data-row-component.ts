import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ShortDateTimeDirective } from '../pipes/short-date-time';
import { SlidingRowComponent } from '../row-actions/sliding-row-component';
import { ListContext, listRow } from './list-row';

/** One row, whatever its kind. It is drawn anew when its record is replaced, and then alone. */
@Component({
  selector: 'li[appDataRow]',
  imports: [ShortDateTimeDirective, SlidingRowComponent, TranslatePipe],
  templateUrl: './data-row-component.html',
  styleUrl: './data-row-component.scss',
})
export class DataRowComponent {
  readonly row = input.required<object>({ alias: 'appDataRow' });
  readonly context = input.required<ListContext>();
  /** "click", "sync" or a row action. */
  readonly act = output<string>();

  protected readonly view = computed(() => listRow(this.row(), this.context()));
  /** Several rows may belong to one form. */
  protected readonly formId = computed(() => (this.row() as { formId?: unknown }).formId);
}
