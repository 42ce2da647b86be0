/*
 * Shows an icon button that opens the emoji popover and, while that popover is open, hands each
 * entry from the shared `emojiValueGet` stream to the draft. The `isEmojiPopupOpen` signal ties
 * the two together: it picks the icon, sets `aria-expanded` and gates the subscription. A press
 * creates the popover, raises the signal and then presents it; the dismissal lowers the signal
 * again.
 */
import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close, happyOutline } from 'ionicons/icons';
import { filter } from 'rxjs';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { Modals } from '../../core/ui/modals';
import type { Overlay } from '../../core/ui/overlay-kit';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { Draft } from '../composer/draft';
import type { EmojiEntry } from './emoji-choice';

/** Opens the emoji popover, whose table loads only then, and writes each choice into the draft. */
@Component({
  selector: 'app-emoji-button',
  imports: [IonIcon, TranslatePipe],
  template: `
    <button
      type="button"
      aria-haspopup="dialog"
      [attr.aria-label]="'BUTTONS.EMOJI' | translate"
      [attr.aria-expanded]="isEmojiPopupOpen()"
      (click)="presentEmojiPopover($event)"
    >
      <ion-icon [name]="isEmojiPopupOpen() ? 'close' : 'happy-outline'" aria-hidden="true" />
    </button>
  `,
  styles: `
    @use 'control-styles' as control;

    button {
      @include control.icon-button;
    }
  `,
})
export class EmojiButton {
  private readonly modals = inject(Modals);

  protected readonly isEmojiPopupOpen = signal(false);
  private popover?: Overlay;

  constructor() {
    addIcons({ close, happyOutline });
    const draft = inject(Draft);
    // The signal itself is the filter's predicate, so it is read anew for each entry.
    // `takeUntilDestroyed()` without an argument needs the injection context, which is why this is
    // set up in the constructor.
    inject(SharedService)
      // A room beneath this one on the stack hears it too.
      .emojiValueGet.pipe(filter(this.isEmojiPopupOpen), takeUntilDestroyed())
      .subscribe((entry) => draft.setMessage(entry as EmojiEntry));
    // The popover is not part of this template, so it has to be dismissed by hand when the button
    // goes. Before the first press there is none.
    inject(DestroyRef).onDestroy(() => void this.popover?.dismiss());
  }

  protected readonly presentEmojiPopover = oneAtATime(async (event: Event) => {
    this.popover = await this.modals.createPopover({
      component: import('./emoji-popover').then((m) => m.EmojiPopover),
      event,
      mode: 'ios',
      side: 'top',
      alignment: 'end',
      arrow: false,
      showBackdrop: false,
      // After a choice the keyboard is the text's again.
      focusTrap: false,
      cssClass: 'common-emoji-popover',
      label: 'BUTTONS.EMOJI',
    });
    this.isEmojiPopupOpen.set(true);
    // Hooked up before `present()` is awaited, so that however the popover closes, the icon and
    // the gate go back.
    void this.popover.onWillDismiss().then(() => this.isEmojiPopupOpen.set(false));
    await this.popover.present();
  });
}
