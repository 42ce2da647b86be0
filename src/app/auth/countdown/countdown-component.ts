import { Component, ElementRef, ViewEncapsulation, inject, viewChild } from '@angular/core';
import { SessionService } from '../../core/session/session-service';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** Counts an idle session down and asks whether it shall go on. */
@Component({
  selector: 'app-session-timeout',
  imports: [TranslatePipe],
  templateUrl: './countdown-component.html',
  styleUrl: './countdown-component.scss',
  // The popover around this component is styled here too, and lies outside of it.
  encapsulation: ViewEncapsulation.None,
})
export class CountdownComponent {
  protected readonly session = inject(SessionService);
  private readonly modals = inject(Modals);
  private readonly continueButton = viewChild.required<ElementRef<HTMLElement>>('continueButton');

  /** The framework calls it once the popover is in place. */
  ionViewDidEnter(): void {
    this.continueButton().nativeElement.focus();
  }

  continueSession(choice: boolean): void {
    void this.modals.closePopover(choice, 'session-timeout');
  }
}
