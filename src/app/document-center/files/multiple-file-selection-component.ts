/*
 * Collects files over several picks and hands them back together when the modal closes. The list
 * lives in a signal that the opener passes in, so both sides see the same files, and the computed
 * list and total follow it. Whether files come straight from a phone source or through the hidden
 * input's change event, they pass `loadDocument`, which drops refused ones. The count is checked
 * before a pick, and count and total size again in `finish`.
 */
import {
  Component,
  ElementRef,
  WritableSignal,
  computed,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Modals } from '../../core/ui/modals';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FileIntake, takeFiles } from './file-intake';
import { FilePreviewComponent } from './file-preview-component';
import {
  problemOfAdding,
  problemOfSending,
  totalFileSize,
  type FileSource,
  type PickedFile,
} from './file-rules';
import { FileSizePipe } from './file-size-pipe';
import { PhoneSources } from './phone-sources';

export interface FileSelectionResult {
  /** In the shape of a file input's change event. */
  multipleFileUploadData: { target: { files: File[] } };
  selectedFilesListData: PickedFile[];
}

/** Gathers files from one source of the phone, which gives them one or a few at a time. */
@Component({
  selector: 'app-multiple-file-selection',
  imports: [FilePreviewComponent, FileSizePipe, IonContent, TranslatePipe],
  templateUrl: './multiple-file-selection-component.html',
  styleUrl: './multiple-file-selection-component.scss',
})
export class MultipleFileSelectionComponent {
  private readonly intake = inject(FileIntake);
  private readonly modals = inject(Modals);
  private readonly platform = inject(PlatformInfo);
  private readonly questions = inject(Questions);
  private readonly sources = inject(PhoneSources);
  private readonly texts = inject(TextService);

  readonly sourceType = input.required<FileSource>();
  /** The opener's, which knows then what Back would lose. */
  readonly gathered = input.required<WritableSignal<readonly PickedFile[]>>();
  readonly mayDrop = input.required<() => Promise<boolean>>();
  private readonly fileInput = viewChild.required<ElementRef<HTMLInputElement>>('fileInput');

  protected readonly selectedFilesList = computed(() => this.gathered()());
  protected readonly totalFileSize = computed(() => totalFileSize(this.selectedFilesList()));

  /**
   * Files that come back are not counted again here. With 9 held, a pick of 4 makes 13, and
   * `finish` then refuses until 3 are removed.
   */
  protected readonly selectFileFromType = oneAtATime(async () => {
    if (this.intake.refuses(problemOfAdding(this.selectedFilesList()))) return;
    this.loadDocument(await this.filesFromSource());
  });

  /**
   * The source opens by itself as soon as the modal has entered, so the first pick needs no tap.
   */
  ionViewDidEnter(): void {
    void this.selectFileFromType();
  }

  protected kindOf({ extension }: PickedFile): string {
    return extension.includes('image') ? this.texts.translate('LABELS.IMAGE') : extension;
  }

  /**
   * Second half of a gallery pick outside iOS: by now `filesFromSource` has long returned its
   * empty list.
   */
  protected takeFromInput(): void {
    this.loadDocument(takeFiles(this.fileInput().nativeElement));
  }

  protected async showConfirmToRemoveFile(file: PickedFile): Promise<void> {
    const isSure = await this.questions.ask({
      message: 'MESSAGES.DO_YOU_WANT_TO_REMOVE_FILE',
      deed: 'BUTTONS.REMOVE',
    });
    // Compares by identity, not by name. A file picked twice is held as two records, and only the
    // chosen one goes.
    if (isSure) this.gathered().update((files) => files.filter((one) => one !== file));
  }

  protected finish(): void {
    // A copy, so that the result stays the caller's own once the signal is emptied.
    const list = [...this.selectedFilesList()];
    if (this.intake.refuses(problemOfSending(list))) return;
    const result: FileSelectionResult = {
      multipleFileUploadData: { target: { files: list.map(({ e }) => e) } },
      selectedFilesListData: list,
    };
    void this.modals.close(result);
  }

  protected async cancel(): Promise<void> {
    // The first call reads the input, the second runs the opener's function, which decides whether
    // the files may be lost.
    if (await this.mayDrop()()) await this.modals.close();
  }

  private async filesFromSource(): Promise<File[]> {
    switch (this.sourceType()) {
      case AppConstants.docSourceCam:
        return this.sources.takePicture('camera');
      case AppConstants.docSourceScan:
        return this.sources.openScanner();
      case AppConstants.docSourceiCloud:
        return this.sources.uploadFileFromiCloud();
      case AppConstants.docSourceGallery:
        if (this.platform.platformValue === 'ios') return this.sources.takePicture('library');
        // Its file comes with the change event.
        this.fileInput().nativeElement.click();
        return [];
    }
  }

  private loadDocument(files: File[]): void {
    const accepted = this.intake.accept(files, 'format');
    this.gathered().update((held) => [...held, ...accepted]);
  }
}
