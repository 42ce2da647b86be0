import { Directive, ElementRef, inject, output } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';

const { paletteHeight, lineHeight, fontSize } = AppConstants;

/** Fits the lines to a field's text box. In the phone app it takes no more than the box can show. */
@Directive({
  selector: 'textarea[character-input-limit]',
  host: { '(input)': 'limit()' },
})
export class CharacterInputLimitDirective {
  /** After each input, once the text has been cut. */
  readonly limited = output<HTMLTextAreaElement>();

  private readonly box = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;
  private readonly platform = inject(PlatformInfo);

  protected limit(): void {
    this.fitLines();
    if (this.platform.isNative) this.checkScroll();
    this.limited.emit(this.box);
  }

  private fitLines(): void {
    const { offsetHeight, style } = this.box;
    if (offsetHeight < paletteHeight.min) {
      style.lineHeight = lineHeight.minLneHeight;
    } else if (offsetHeight <= paletteHeight.max) {
      return;
    } else if (this.platform.platformValue === 'android') {
      style.lineHeight = lineHeight.mobileLineHeightAndroid;
      style.letterSpacing = fontSize.androidMobileLetterSpacing;
    } else {
      const isPhone = this.platform.isNative || this.platform.is('mobileweb');
      style.lineHeight = isPhone ? lineHeight.mobileLineHeightiOS : lineHeight.webLineHeight;
    }
  }

  private checkScroll(): void {
    const { box } = this;
    const overflows = () =>
      box.scrollHeight > box.offsetHeight || box.scrollWidth > box.clientWidth;
    while (box.value && overflows()) box.value = box.value.slice(0, -1);
  }
}
