/*
 * Draws the placed fields of the shown page and turns drags, resizes and arrow keys into calls on
 * the store, which changes the fields. Positions and sizes are handed over in pixels of the
 * unzoomed page image, so distances on the screen are first divided by the zoom. What is visible
 * depends on whether the sender is still placing fields or is at his own step.
 */
import { CdkDrag, type CdkDragEnd, type CdkDragMove } from '@angular/cdk/drag-drop';
import { Component, ElementRef, computed, inject } from '@angular/core';
import { SignatureConstants } from '../../core/constants/signature-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FieldBox } from '../fields/field-box';
import { frames } from '../fields/frames';
import { screenBox, type ShownImage, type Size } from '../fields/geometry';
import { isBareCheckbox, type SignaturePaletteField } from '../fields/palette-field';
import { FieldFilling } from '../filling/field-filling';
import { DocumentPages } from '../page/document-pages';
import { DesignStore } from './design-store';
import { removeSides } from './remove-sides';
import { coloursOf } from './signers';

/**
 * Pixels of the unzoomed image for each key press.
 */
const keyStep = 4;
const arrows: Record<string, [x: number, y: number] | undefined> = {
  ArrowLeft: [-keyStep, 0],
  ArrowRight: [keyStep, 0],
  ArrowUp: [0, -keyStep],
  ArrowDown: [0, keyStep],
};

const kindNames = {
  Sign: 'LABELS.PLACED_SIGNATURE',
  Text: 'LABELS.PLACED_TEXT',
  Checkbox: 'LABELS.PLACED_CHECKBOX',
};

/** The fields of the shown page, to be moved, sized and removed by pointer or by keyboard. */
@Component({
  selector: 'app-design-fields',
  imports: [CdkDrag, FieldBox, TranslatePipe],
  templateUrl: './design-fields.html',
  styleUrl: './design-fields.scss',
})
export class DesignFields {
  protected readonly store = inject(DesignStore);
  protected readonly pages = inject(DocumentPages);
  protected readonly filling = inject(FieldFilling);
  protected readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly isNative = inject(PlatformInfo).isNative;

  private readonly colours = new Map<number | null, ReturnType<typeof coloursOf>>();
  /**
   * The size when the resize began; the drag reports its distance from that start, not from its
   * last move.
   */
  private sizeAtStart: Size = { width: 0, height: 0 };

  protected readonly markedFrame = frames.marked;
  protected readonly isPlacing = computed(() => !this.store.myPaletteSign());
  /**
   * The position is taken before the filter and so counts through the whole document, not just
   * this page. A visit is passed only to the marked field, and only while it has no value.
   */
  protected readonly rows = computed(() => {
    const marked = this.store.marked();
    return this.store
      .addObjects()
      .map((field, position) => ({
        field,
        position,
        visit: marked?.id === field.id && !field.signature ? marked.visit : undefined,
        name: kindNames[field.paletteType],
        colours: this.coloursOf(field),
        isResizable: !isBareCheckbox(field),
      }))
      .filter(({ field }) => field.page === this.pages.shownPage() && this.isShown(field));
  });
  /**
   * Worked out from all rows of the page together, and empty until there is an image to measure
   * against.
   */
  protected readonly sides = computed(() => {
    const image = this.pages.image();
    return image ? removeSides(this.rows().map(({ field }) => screenBox(field, image))) : [];
  });

  /**
   * Scrolling is frozen in the native app only, and let go again when the drag ends.
   */
  protected onDragStart(isDragging: boolean): void {
    this.store.isScrollFrozen.set(isDragging && this.isNative);
  }

  /** Measured against the page image, so neither the layout nor the zoom matters. */
  protected onDragEnd({ source }: CdkDragEnd, field: SignaturePaletteField): void {
    // Has to be read before the reset below, which takes away the shift of the drag and with it
    // the place of the drop.
    const dropped = source.getRootElement().getBoundingClientRect();
    const page = this.host.getBoundingClientRect();
    const zoom = this.pages.zoom();
    // The store sets the new position itself; a shift left in place would be added to it.
    source.reset();
    // With a zoom of 2, a drop at 250 on a page that begins at 50 gives a left of 100.
    this.store.move(field, {
      left: (dropped.left - page.left) / zoom,
      top: (dropped.top - page.top) / zoom,
    });
    this.onDragStart(false);
  }

  protected startResize(field: SignaturePaletteField, image: ShownImage): void {
    this.sizeAtStart = screenBox(field, image);
  }

  protected resize({ distance }: CdkDragMove, field: SignaturePaletteField): void {
    const zoom = this.pages.zoom();
    // A start width of 100 and a distance of 30 at a zoom of 2 ask for 115. The store decides what
    // is allowed.
    this.store.onResizing(field, {
      width: this.sizeAtStart.width + distance.x / zoom,
      height: this.sizeAtStart.height + distance.y / zoom,
    });
  }

  /** The arrows move a field, and with Shift they size it. */
  protected press(event: KeyboardEvent, field: SignaturePaletteField, image: ShownImage): void {
    const step = arrows[event.key];
    // Keys pressed in something inside the field are left to it, and at the sender's own step
    // fields stay where they are.
    if (!step || event.target !== event.currentTarget || !this.isPlacing()) return;
    // Keeps the arrow from scrolling the page as well.
    event.preventDefault();
    const [x, y] = step;
    const { left, top, width, height } = screenBox(field, image);
    // Without Shift, the arrow right adds 4 to the left edge; with it, 4 to the width, except for
    // a bare checkbox, which has a fixed size.
    if (!event.shiftKey) this.store.move(field, { left: left + x, top: top + y });
    else if (!isBareCheckbox(field)) {
      this.store.onResizing(field, { width: width + x, height: height + y });
    }
  }

  /** While the sender signs, only the prefilled texts of others stay in sight. */
  private isShown(field: SignaturePaletteField): boolean {
    // While fields are placed everything shows, and later the sender's own fields still do.
    if (this.isPlacing() || field.mySignNeed) return true;
    const isFreeText = ['', SignatureConstants.paletteType.textValue].includes(
      field.textFieldActAs,
    );
    return !isFreeText && !field.pendingApproveUser;
  }

  /** One object a signer, so that a change of one field redraws no other. */
  private coloursOf({ userId }: SignaturePaletteField) {
    // Kept by user id, with null as a key of its own for fields without a user. The colours are
    // worked out once, so the design must not change during the life of this component.
    const colours = this.colours.get(userId) ?? coloursOf(userId, this.store.design);
    this.colours.set(userId, colours);
    return colours;
  }
}
