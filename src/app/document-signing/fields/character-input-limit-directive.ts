import { Directive, ElementRef, afterNextRender, inject, output, signal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';

const { paletteHeight, lineHeight, fontSize } = AppConstants;

/** A long text may become smaller, as far as it can still be read in print. */
const sizes = [1, 0.9, 0.8, 0.7];

/** Fits the text to a field's box, and takes no more than the box can show. */
@Directive({
  selector: 'textarea[character-input-limit]',
  host: { '(focus)': 'remember()', '(input)': 'limit()', '(blur)': 'isFull.set(false)' },
  exportAs: 'characterInputLimit',
})
export class CharacterInputLimitDirective {
  /** After each input, once the text has been cut. */
  readonly limited = output<HTMLTextAreaElement>();

  /** The last input did not fit. */
  readonly isFull = signal(false);

  private lengthBefore = 0;
  private readonly box = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;
  private readonly platform = inject(PlatformInfo);

  constructor() {
    afterNextRender(() => this.shrink());
  }

  protected limit(): void {
    this.fitLines();
    this.checkScroll();
    this.remember();
    this.limited.emit(this.box);
  }

  protected remember(): void {
    this.lengthBefore = this.box.value.length;
  }

  private fitLines(): void {
    const { offsetHeight, style } = this.box;
    if (offsetHeight <= paletteHeight.max) return;
    if (this.platform.platformValue === 'android') {
      style.lineHeight = lineHeight.mobileLineHeightAndroid;
      style.letterSpacing = fontSize.androidMobileLetterSpacing;
    } else {
      const isPhone = this.platform.isNative || this.platform.is('mobileweb');
      style.lineHeight = isPhone ? lineHeight.mobileLineHeightiOS : lineHeight.webLineHeight;
    }
  }

  private checkScroll(): void {
    const { box } = this;
    this.isFull.set(!this.shrink());
    // What stood there before stays, also where the caret is in the middle of it.
    while (box.value.length > this.lengthBefore && this.overflows()) {
      const caret = box.selectionStart || box.value.length;
      box.setRangeText('', caret - 1, caret, 'end');
    }
  }

  /** Tells whether the text then fits. */
  private shrink(): boolean {
    return sizes.some((size) => {
      this.box.style.fontSize = `${size}em`;
      return !this.overflows();
    });
  }

  private overflows(): boolean {
    const { scrollHeight, offsetHeight, scrollWidth, clientWidth } = this.box;
    return scrollHeight > offsetHeight || scrollWidth > clientWidth;
  }
}
