/*
 * Starts each of four questions to the user from its own button and reports the outcome through
 * one output. The buttons pass the promise of an answer to tell, which waits for it and emits it
 * for the gallery to record. Photo and file first reduce their result to a few plain values, so
 * that a test can compare them, while the signature and the reason are passed on as they come.
 */
import { Component, inject, output } from '@angular/core';
import { DeviceCamera } from '../../../src/app/core/device/device-camera';
import { DeviceFilePicker } from '../../../src/app/core/device/device-file-picker';
import { CancelQuestion } from '../../../src/app/core/documents/cancel-question';
import { SignatureModal } from '../../../src/app/shared-ui/signature/signature-modal';
import type { GalleryStates } from '../state';

/** A page that asks the user for a signature, a photo, a file or a reason, and tells the answer. */
@Component({
  template: `
    <button type="button" (click)="tell(signature.presentSignatureModal())">Sign</button>
    <button type="button" (click)="tell(photo())">Photo</button>
    <button type="button" (click)="tell(file())">File</button>
    <button type="button" (click)="tell(question.cancelDocumentOrForm('FORMS', '<i>Intake'))">
      Withdraw
    </button>
  `,
})
class AskingHost {
  readonly answered = output<unknown>();
  protected readonly signature = inject(SignatureModal);
  protected readonly question = inject(CancelQuestion);
  private readonly camera = inject(DeviceCamera);
  private readonly picker = inject(DeviceFilePicker);

  protected async tell(answer: Promise<unknown>): Promise<void> {
    // Every click ends in exactly one event once its promise settles: a rejection becomes
    // 'failed', and undefined becomes null. The ?? leaves other falsy answers alone, so false or
    // an empty string is emitted unchanged.
    this.answered.emit((await answer.catch(() => 'failed')) ?? null);
  }

  protected async photo(): Promise<unknown> {
    const size = { quality: 80, width: 800, height: 1100 };
    const photo = await this.camera.takePhoto({ source: 'camera', ...size });
    // Without a photo the empty value itself is returned, and tell turns undefined into null.
    // Otherwise only the format and the type of the data are told, not the picture.
    return photo && [photo.format, photo.data.type];
  }

  protected async file(): Promise<unknown> {
    const file = await this.picker.pickFile();
    // Reads the whole content as text, which suits the small files of a test. Should reading fail,
    // this method rejects and tell emits 'failed'.
    return file && [file.name, file.type, await file.text()];
  }
}

export const states: GalleryStates = { asking: { component: AskingHost } };
