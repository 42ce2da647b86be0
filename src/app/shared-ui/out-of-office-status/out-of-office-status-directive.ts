import {
  ComponentRef,
  DestroyRef,
  Directive,
  ViewContainerRef,
  effect,
  inject,
  input,
  output,
  untracked,
} from '@angular/core';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import { OutOfOfficeStatus, getOutOfOfficeStatus } from '../../core/people/out-of-office';
import { OutOfOfficeInfo } from '../../core/state/user-data';
import { TextService } from '../../core/ui/text-service';
import { OutOfOfficeBadgeComponent } from './out-of-office-badge-component';

/** Timers take no longer waits (24.8 days); an absence may be planned months ahead. */
const maxDelayMs = 2 ** 31 - 1;

/** Marks an avatar while its user is away or has left a word, from the first to the last minute. */
@Directive({ selector: '[outOfOfficeStatus]' })
export class OutOfOfficeStatusDirective {
  readonly oooInfo = input<OutOfOfficeInfo | null>();
  readonly customClass = input('');
  /** Hands the status to the page, which shows it in its own way. */
  readonly returnOnly = input(false);
  readonly badgeStatusInfo = output<OutOfOfficeStatus>();

  private readonly place = inject(ViewContainerRef);
  private readonly texts = inject(TextService);
  private badge?: ComponentRef<OutOfOfficeBadgeComponent>;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    effect(() => {
      const info = this.oooInfo();
      // Without a record nothing is known, so what is shown stays.
      if (isPresent(info)) untracked(() => this.check(info));
    });
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  private check(info: OutOfOfficeInfo): void {
    clearTimeout(this.timer);
    this.removeBadge();

    const status = getOutOfOfficeStatus(info);
    const hasNews = isTrueValue(info.isOutOfOffice) || isPresent(info.message);
    if (!hasNews || !status.status) {
      this.after(status.timeToStartOutOfOfficeInfo, () => this.check(info));
    } else if (this.returnOnly()) {
      this.badgeStatusInfo.emit(status);
    } else {
      this.showBadge(status);
      this.after(status.timeToEndOutOfOfficeInfo, () => this.removeBadge());
    }
  }

  private after(wait: number | null | undefined, act: () => void): void {
    if (!wait) return;
    const due = Date.now() + wait;
    const step = () => {
      const left = due - Date.now();
      // The last millisecond still counts as away.
      if (left < 0) act();
      else this.timer = setTimeout(step, Math.min(left + 1, maxDelayMs));
    };
    step();
  }

  private removeBadge(): void {
    this.badge?.destroy();
    this.badge = undefined;
  }

  private showBadge({ color, message }: OutOfOfficeStatus): void {
    (this.place.element.nativeElement as Element).parentElement?.classList.add(
      'out-of-office-place',
    );
    this.badge = this.place.createComponent(OutOfOfficeBadgeComponent);
    this.badge.setInput('customClass', this.customClass() || 'red-badge');
    this.badge.setInput('color', color);
    this.badge.setInput('message', this.texts.translate(message));
  }
}
