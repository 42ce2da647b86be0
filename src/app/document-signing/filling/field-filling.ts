/*
 * Holds the fields of the open document in a signal and turns signing, typing and ticking into
 * changes of it. A signature comes from the profile or the pad, is combined with its stamp at the
 * size of its field, and is then stored under the field's id. Each of these actions updates the
 * fields first and reports on touched$ afterwards, so a subscriber reads the new state. Signing
 * and ticking do nothing until prepare has run.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { SignatureConstants } from '../../core/constants/signature-constants';
import type { SignatureRequest, TypeOfRequest } from '../../document-center';
import { printedPoint } from '../fields/geometry';
import { withChange, type Fields, type SignaturePaletteField } from '../fields/palette-field';
import { DocumentActivities } from '../page/document-activities';
import { DocumentPages } from '../page/document-pages';
import { afterCheckboxClick } from './checkbox-rules';
import { SavedSignature } from './saved-signature';
import type { Stamp } from './stamp-choice';
import { Stamps } from './stamps';

export interface FillingSetup {
  request: SignatureRequest;
  type: TypeOfRequest;
  stampOf(field: SignaturePaletteField): Stamp;
  /** The signed-in user signs, not somebody who was handed the device. */
  isUserSigning: boolean;
}

export type Touch =
  { kind: 'padOpened' } | { kind: 'signed' | 'typed' | 'leftText' | 'ticked'; id: string };

/** The page's fields, and filling them: in the sender's own step and in the signing view. */
@Injectable()
export class FieldFilling {
  private readonly activities = inject(DocumentActivities);
  private readonly pages = inject(DocumentPages);
  private readonly signatures = inject(SavedSignature);
  private readonly stamps = inject(Stamps);

  private readonly setup = signal<FillingSetup | undefined>(undefined);

  readonly fields = signal<Fields>([]);
  /** After the fields have changed. */
  readonly touched$ = new Subject<Touch>();
  /**
   * Before prepare the setting is undefined, which Number turns into NaN, so this is false.
   */
  readonly isCheckboxCross = computed(
    () => Number(this.setup()?.type.checkboxImageBehavior) === SignatureConstants.crossedCheckbox,
  );

  /**
   * Has to run before the fields are set, because it empties them. It also passes on to
   * SavedSignature whether the profile may be used and whether to ask first.
   */
  prepare(setup: FillingSetup): void {
    this.setup.set(setup);
    this.fields.set([]);
    this.signatures.confirmSaveSignToProfile = Boolean(setup.request.confirmSaveSignToProfile);
    this.signatures.enableSaveSignWorkFlow(setup.isUserSigning);
  }

  /**
   * An unknown id changes no field, and fields that stay the same keep their identity.
   */
  change(id: string, change: Partial<SignaturePaletteField>): void {
    this.fields.update((fields) => withChange(fields, id, change));
  }

  async openSignPad(id: string): Promise<void> {
    const setup = this.setup();
    if (!setup) return;
    this.touched$.next({ kind: 'padOpened' });
    const given = await this.signatures.obtain();
    if (!given) return;
    // Only a signature from the pad is tracked, not one reused from the profile.
    if (given.isDrawn) {
      const documentName = setup.request.displayText.text;
      const data = { pageNo: this.pages.currentDocPage(), documentName };
      const { signatureSave, signatureSaveDes } = ActivityNames;
      this.activities.track(signatureSave, signatureSaveDes, data, documentName);
    }
    const image = this.pages.image();
    // Looked up only now, because the fields may have been replaced while the pad was open. The
    // stamp and the size then come from the current field.
    const field = this.fields().find((one) => one.id === id);
    if (!image || !field) return;
    const point = printedPoint(image);
    const stamp = setup.stampOf(field);
    const signature = await this.stamps.combineCanvas(given.image, stamp, field.box, point);
    // Combining is asynchronous too, so the result is written by id and not into the field object
    // found above.
    this.change(id, { signature, view: true, frame: 'signed' });
    this.touched$.next({ kind: 'signed', id });
  }

  /** @param isInput false when the signer has only left the box */
  openTextPad(id: string, typed: string, broken: string, isInput: boolean): void {
    // Text of nothing but blanks becomes an empty value and the field stays to be signed; other
    // text keeps its blanks and line breaks.
    const signature = broken.trim() && broken;
    this.change(id, { typed, signature, view: true, frame: signature ? 'signed' : 'toBeSigned' });
    this.touched$.next({ kind: isInput ? 'typed' : 'leftText', id });
  }

  checkboxStatusChange(id: string, isChecked: boolean): void {
    const type = this.setup()?.type;
    if (!type) return;
    this.fields.update((fields) => afterCheckboxClick(fields, id, isChecked, type));
    this.touched$.next({ kind: 'ticked', id });
  }
}
