import { Injectable, computed, inject, signal } from '@angular/core';
import { messageSettings } from '../../core/config/message-settings';
import { AppConstants } from '../../core/constants/app-constants';
import { fillNameFormat } from '../../core/documents/name-format';
import { formatNow } from '../../core/helpers/dates';
import type { Id } from '../../core/helpers/ids';
import { containsHtmlTag } from '../../core/helpers/text';
import { FileIntake } from '../files/file-intake';
import { beforeFirstDot, problemOfAdding, type PickedFile } from '../files/file-rules';
import { checkDisplayText } from './display-name';
import { RequestDraft } from './request-draft';

/** A file of the filing center or of the document folder. */
export interface FolderFile {
  name: string;
  type: string;
  /** The kind of file, which names its icon. */
  fileType: string;
  path: string;
  fileId?: Id;
}

export type SourceDocument =
  /** At least one file, the newest first. */
  | { source: typeof AppConstants.docSourceGallery; files: readonly PickedFile[] }
  | { source: typeof AppConstants.docFromFile; file: FolderFile };

/** The document that is about to be sent, and its name. */
@Injectable()
export class HeldDocument {
  private readonly draft = inject(RequestDraft);
  private readonly intake = inject(FileIntake);

  private readonly held = signal<SourceDocument | undefined>(undefined);
  /** Holds until another document takes this one's place. */
  private readonly typedName = signal<string | undefined>(undefined);

  readonly document = this.held.asReadonly();
  readonly galleryFile = computed(() => {
    const held = this.held();
    return held?.source === AppConstants.docSourceGallery ? held.files : [];
  });
  readonly selectedDocument = computed(() => {
    const held = this.held();
    return held?.source === AppConstants.docFromFile ? held.file : undefined;
  });

  private readonly formattedName = computed(() => {
    if (!this.held()) return '';
    const { fileNameFormatText, name: tagName } = this.draft.documentType;
    return fillNameFormat(fileNameFormatText ?? '', {
      documentName: this.selectedDocument()?.name ?? beforeFirstDot(this.galleryFile()[0].name),
      tagName,
      date: formatNow(AppConstants.dateFormat.mmddyy),
    });
  });
  /** What the type's format makes of the file's name, whatever was typed since. */
  readonly documentName = computed(() =>
    checkDisplayText(this.formattedName(), [
      ...this.intake.allowedFileTypes(),
      ...messageSettings.allowedFileFormat,
    ]),
  );
  readonly documentDisplayText = computed(() => this.typedName() ?? this.documentName());
  /** The name of the request. For picked files it keeps the type's marker. */
  readonly requestText = computed(
    () =>
      this.typedName() ?? (this.selectedDocument() ? this.documentName() : this.formattedName()),
  );

  /** A pick of which nothing is accepted changes nothing. */
  loadDocument(files: readonly File[]): void {
    if (!files.length || this.intake.refuses(problemOfAdding(this.galleryFile()))) return;
    const accepted = this.intake.accept(files, 'size');
    if (accepted.length) this.holdFiles([...accepted.reverse(), ...this.galleryFile()]);
  }

  takeFolderFile(file: FolderFile): void {
    this.hold({ source: AppConstants.docFromFile, file });
  }

  removeGalleryFile(file: PickedFile): void {
    this.holdFiles(this.galleryFile().filter((one) => one !== file));
  }

  clear(): void {
    this.hold(undefined);
  }

  changeFileName(name: string): void {
    if (this.draft.documentType.allowFileNameEditing) this.typedName.set(name);
  }

  /** A name with markup is dropped, and the user told. */
  checkValidInputDocumentName(): boolean {
    if (!containsHtmlTag(this.documentDisplayText())) return true;
    this.intake.refuses({ key: 'ERROR_MESSAGES.INVALID_INPUT_MSG_WITH_TAG' });
    this.typedName.set('');
    return false;
  }

  private holdFiles(files: readonly PickedFile[]): void {
    this.hold(files.length ? { source: AppConstants.docSourceGallery, files } : undefined);
  }

  private hold(document: SourceDocument | undefined): void {
    const isSame = document?.source === AppConstants.docSourceGallery && this.galleryFile().length;
    if (!isSame || !this.typedName()) this.typedName.set(undefined);
    this.held.set(document);
  }
}
