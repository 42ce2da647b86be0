import { Component, DestroyRef, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { StartConstants } from '../../core/constants/start-constants';
import { SocketService } from '../../core/socket/socket-service';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/**
 * Stands in place of what couldn't be loaded, and offers another try. Once the connection is back,
 * it tries by itself.
 */
@Component({
  selector: 'app-load-failure',
  imports: [TranslatePipe],
  template: `
    <p role="alert">{{ text() | translate }}</p>
    <button type="button" (click)="retry.emit()">{{ 'BUTTONS.RETRY' | translate }}</button>
  `,
  styles: `
    @use 'control-styles' as control;

    :host {
      display: grid;
      justify-items: center;
      gap: 12px;
      padding: 32px 16px;
    }

    p {
      margin: 0;
      color: var(--vorabel-text-secondary);
      text-align: center;
      overflow-wrap: anywhere;
    }

    button {
      @include control.main-button;
    }
  `,
  host: { '(window:online)': 'retry.emit()' },
})
export class LoadFailureComponent {
  /** A translation key. */
  readonly text = input.required<string>();
  readonly retry = output();

  constructor() {
    const common = inject(CommonService);
    // It has loaded, or is tried again.
    inject(DestroyRef).onDestroy(() => common.dismissPopover(StartConstants.notLoaded));
    const socket = inject(SocketService);
    // The servers may have been out of reach while the device was online.
    socket.socketStatusUpdated.pipe(takeUntilDestroyed()).subscribe(() => {
      if (socket.status) this.retry.emit();
    });
  }
}
