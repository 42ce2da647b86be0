import {
  Component,
  DestroyRef,
  ElementRef,
  OnInit,
  afterNextRender,
  booleanAttribute,
  inject,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Observable } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { focusAtStart } from '../../core/helpers/focus-at-start';
import { TranslatePipe } from '../../core/ui/translate-pipe';

export interface RecipientSearch {
  do: 'search' | 'reset' | 'add';
  /** The text to search for, as it was typed. */
  value: string;
}

/** Asks its page to search for people; the page has the list. */
@Component({
  selector: 'app-search-bar-recipients',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './search-bar-recipients-component.html',
  styleUrl: './search-bar-recipients-component.scss',
})
export class SearchBarRecipientsComponent implements OnInit {
  readonly addPatient = input<boolean>();
  readonly disableAddPatient = input<boolean>();
  /** With `tabActive`, each notification resets the search. Both are read once. */
  readonly events = input<Observable<unknown>>();
  readonly tabActive = input<boolean>();
  readonly searchValue = input<string | null>();
  readonly searchPleaseHolder = input<string>();
  /** For a bar that appears only once something else has been chosen. */
  readonly takesFocus = input(false, { transform: booleanAttribute });
  readonly searchAction = output<RecipientSearch>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly field = viewChild.required<ElementRef<HTMLElement>>('field');

  protected readonly text = linkedSignal(() => this.searchValue() ?? '');

  constructor() {
    afterNextRender(() => {
      if (this.takesFocus()) focusAtStart(this.field().nativeElement);
    });
  }

  ngOnInit(): void {
    if (!this.tabActive()) return;
    this.events()
      ?.pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.reset());
  }

  protected onKey(event: KeyboardEvent): void {
    // The key code tells this Enter from the one that ends the writing of a Japanese word.
    if (event.keyCode === AppConstants.enterKeyCode && this.text()) this.search();
  }

  protected search(): void {
    this.searchAction.emit({ do: 'search', value: this.text() });
  }

  protected reset(): void {
    this.text.set('');
    this.searchAction.emit({ do: 'reset', value: '' });
  }

  protected add(): void {
    this.searchAction.emit({ do: 'add', value: '' });
  }
}
