import {
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  input,
  output,
} from '@angular/core';
import { SignatureConstants } from '../../core/constants/signature-constants';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldFilling } from '../filling/field-filling';
import { CharacterInputLimitDirective } from './character-input-limit-directive';
import type { FrameStyle } from './frames';
import { getFontSize, screenBox, type ShownImage } from './geometry';
import { brokenText } from './line-breaks';
import {
  isBareCheckbox,
  isFillable,
  storedValue,
  type SignaturePaletteField,
} from './palette-field';

const pulse = [{ opacity: 1 }, { opacity: 0.3 }, { opacity: 1 }];

/** A field over the page image, in each of its three kinds, for the sender and the signer alike. */
@Component({
  selector: 'app-field-box',
  imports: [CharacterInputLimitDirective, TranslatePipe],
  templateUrl: './field-box.html',
  styleUrl: './field-box.scss',
  host: {
    class: 'palette-style',
    '[class]': 'field().paletteType',
    '[class.only-checkbox]': 'isBare()',
    '[class.fillable]': 'isFillable()',
    '[attr.data-group]': 'field().groupName || null',
    '[style.left.px]': 'box().left',
    '[style.top.px]': 'box().top',
    '[style.width.px]': 'box().width',
    '[style.height.px]': 'box().height',
    '[style.font-size.px]': 'fontSize()',
    '[style.--frame]': 'frame().border',
    '[style.box-shadow]': 'frame().boxShadow',
    '[style.cursor]': 'field().setCursor',
  },
})
export class FieldBox {
  readonly field = input.required<SignaturePaletteField>();
  readonly image = input.required<ShownImage>();
  readonly frame = input.required<FrameStyle>();
  /** Among the fields of all pages. */
  readonly position = input.required<number>();
  /** The sender is placing it: it takes no value, but a checkbox takes its label. */
  readonly isPlacing = input(false);
  /** A new object each time that the signer is led here. */
  readonly visit = input<object>();
  readonly labelTyped = output<Pick<SignaturePaletteField, 'typed' | 'checkboxLabelValue'>>();

  protected readonly filling = inject(FieldFilling);
  private readonly texts = inject(TextService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly box = computed(() => screenBox(this.field(), this.image()));
  protected readonly fontSize = computed(() => getFontSize(this.box().height, this.image()));
  protected readonly isBare = computed(() => isBareCheckbox(this.field()));
  protected readonly isFillable = computed(() => isFillable(this.field()));
  protected readonly storedImage = computed(() => storedValue(this.field())?.signatureImage);
  protected readonly placeholder = computed(
    () => this.field().textPlaceholder || this.texts.translate('PLACEHOLDERS.TEXT'),
  );
  protected readonly caption = computed(
    () =>
      this.field().typed ||
      this.field().textPlaceholder ||
      SignatureConstants.paletteType.textValue,
  );

  constructor() {
    afterRenderEffect(() => {
      if (!this.visit()) return;
      this.host.scrollIntoView({ block: 'center', inline: 'nearest' });
      // It may have been in sight already, and then nothing else would move.
      this.host.animate?.(pulse, { duration: 300, iterations: 3 });
      this.host
        .querySelector<HTMLElement>('textarea, input, button')
        ?.focus({ preventScroll: true });
    });
  }

  protected typeText(box: HTMLTextAreaElement, isInput: boolean): void {
    if (!this.isFillable()) return;
    this.filling.openTextPad(this.field().id, box.value, brokenText(box), isInput);
  }

  protected typeLabel(box: HTMLTextAreaElement): void {
    this.labelTyped.emit({ typed: box.value, checkboxLabelValue: brokenText(box) });
  }

  /** A box that leaves the page has no width to break its text at. */
  protected leave(box: HTMLTextAreaElement): void {
    queueMicrotask(() => box.clientWidth && this.typeText(box, false));
  }
}
