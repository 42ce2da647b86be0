import { Component, computed, inject } from '@angular/core';
import { SessionService } from '../core/session/session-service';
import { SharedService } from '../core/state/shared-service';
import { TranslatePipe } from '../core/ui/translate-pipe';

/** Covers the whole app while any part of it says that the user has to wait. */
@Component({
  selector: 'app-loader',
  imports: [TranslatePipe],
  template: `
    @if (isShown()) {
      <div class="veil" role="status" [class.dark]="message()">
        @if (message()) {
          <p>{{ message() | translate }}</p>
        } @else {
          <p class="spoken">{{ 'LOADER_MESSAGES.PLEASE_WAIT' | translate }}</p>
        }
        <div class="spinner"></div>
      </div>
    }
  `,
  styleUrl: './app-loader.scss',
})
export class AppLoader {
  private readonly shared = inject(SharedService);
  private readonly session = inject(SessionService);

  protected readonly message = this.shared.loaderMessage.asReadonly();
  protected readonly isShown = computed(
    () =>
      this.shared.isLoading() ||
      this.shared.harbrookLoader() ||
      this.session.sessionLoader() ||
      this.message() !== '',
  );
}
