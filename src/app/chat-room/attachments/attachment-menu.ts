/*
 * Turns taps in the attachment menu into changes of the shared Draft. Choosing a photo or file
 * closes the menu, tells the draft that a file is awaited and opens the given file input; that
 * input's files then go through attach() to AttachedFiles. The priority path waits for FlagSheet
 * before it touches the draft. Both paths finish with goOnWriting(), so the draft is told when the
 * detour is over.
 */
import { Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, alertCircleOutline, documentAttachOutline, imageOutline } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FlagSheet } from '../../message-center';
import { Draft } from '../composer/draft';
import { RoomSwitches } from '../page/room-switches';
import { AttachedFiles } from './attached-files';

/** The button beside the composer's box: a photo, a file, or the priority of the next message. */
@Component({
  selector: 'app-attachment-menu',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './attachment-menu.html',
  styleUrl: './attachment-menu.scss',
  host: {
    '(document:pointerdown)': 'closeIfOutside($event.target)',
    '(document:focusin)': 'closeIfOutside($event.target)',
    '(keydown.escape)': 'close()',
  },
})
export class AttachmentMenu {
  protected readonly draft = inject(Draft);
  private readonly files = inject(AttachedFiles);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly sheet = inject(FlagSheet);
  private readonly opener = viewChild.required<ElementRef<HTMLElement>>('opener');

  protected readonly isPatient = inject(RoomSwitches).isPatient;
  protected readonly isOpen = signal(false);
  /**
   * Builds one comma-separated list with a dot before each extension: pdf and png would give
   * ".pdf,.png".
   */
  protected readonly fileTypes = AppConstants.allowedBulkMessageFileTypes
    .map((type) => `.${type}`)
    .join();

  constructor() {
    addIcons({ add, alertCircleOutline, documentAttachOutline, imageOutline });
  }

  protected choose(picker: HTMLInputElement): void {
    this.close();
    // Or the file of last time could not be chosen again.
    picker.value = '';
    // The draft hears of the wait before the picker opens; attach() ends it with goOnWriting().
    this.draft.awaitFile();
    picker.click();
  }

  protected attach(picker: HTMLInputElement): void {
    // Copies the FileList into a plain array, since emptying the input for the next choice would
    // also empty its list. A null list counts as no files.
    this.files.selectedFile([...(picker.files ?? [])]);
    this.draft.goOnWriting();
  }

  protected async priorityActionSheet(): Promise<void> {
    this.close();
    const priority = await this.sheet.choosePriority('PRIORITIES.NORMAL');
    // Without a choice the draft keeps the priority it had.
    if (priority) this.draft.setPriority(priority);
    this.draft.goOnWriting();
  }

  protected close(): void {
    this.isOpen.set(false);
    // Focus goes back to the opener, so keyboard users don't lose their place when the menu
    // disappears.
    this.opener().nativeElement.focus();
  }

  protected closeIfOutside(target: EventTarget | null): void {
    // Leaves the focus alone, unlike close(): the user has just moved it or tapped elsewhere, and
    // pulling it back would undo that.
    if (!this.host.contains(target as Node)) this.isOpen.set(false);
  }
}
