import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close, happyOutline } from 'ionicons/icons';
import { filter } from 'rxjs';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { dialogAttributes } from '../../core/ui/dialog-attributes';
import type { Overlay } from '../../core/ui/overlay-kit';
import { TextService } from '../../core/ui/text-service';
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
  private readonly common = inject(CommonService);
  private readonly texts = inject(TextService);

  protected readonly isEmojiPopupOpen = signal(false);
  private popover?: Overlay;

  constructor() {
    addIcons({ close, happyOutline });
    const draft = inject(Draft);
    inject(SharedService)
      // A room beneath this one on the stack hears it too.
      .emojiValueGet.pipe(filter(this.isEmojiPopupOpen), takeUntilDestroyed())
      .subscribe((entry) => draft.setMessage(entry as EmojiEntry));
    inject(DestroyRef).onDestroy(() => void this.popover?.dismiss());
  }

  protected readonly presentEmojiPopover = oneAtATime(async (event: Event) => {
    const [{ EmojiPopover }, kit] = await Promise.all([
      import('./emoji-popover'),
      this.common.preloadOverlays(),
    ]);
    this.popover = await kit.popover({
      component: EmojiPopover,
      event,
      mode: 'ios',
      side: 'top',
      alignment: 'end',
      arrow: false,
      showBackdrop: false,
      // After a choice the keyboard is the text's again.
      focusTrap: false,
      cssClass: 'common-emoji-popover',
      htmlAttributes: dialogAttributes(this.texts.translate('BUTTONS.EMOJI')),
    });
    this.isEmojiPopupOpen.set(true);
    void this.popover.onWillDismiss().then(() => this.isEmojiPopupOpen.set(false));
    await this.popover.present();
  });
}
