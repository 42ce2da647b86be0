/*
 * Shows the room's subject on one line, cut off with an ellipsis, and beside it a button that
 * opens the editor. Both depend on a subject that isn't empty, and the button also on the room not
 * being one where a masked message can be replied to. The component provides RoomSubject itself,
 * so a text that could not be stored is kept for as long as this line exists.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { Room } from '../page/room';
import { RoomSubject } from './room-subject';

/** The room's subject, where it has one. */
@Component({
  selector: 'app-subject-line',
  imports: [IonIcon, TranslatePipe],
  providers: [RoomSubject],
  template: `
    @if (room.groupSubject(); as text) {
      <span [title]="text">{{ text }}</span>
      <!-- Its recipients would write to each other by way of a masked message's subject. -->
      @if (!room.canReplyForMaskedMessage()) {
        <button
          type="button"
          [attr.aria-label]="'LABELS.UPDATE_SUBJECT' | translate"
          (click)="subject.presentSubjectModal()"
        >
          <ion-icon name="create-outline" aria-hidden="true" />
        </button>
      }
    }
  `,
  styles: `
    @use 'control-styles' as control;

    :host {
      display: flex;
      min-width: 0;
      align-items: center;
    }
    span {
      overflow: hidden;
      padding-left: 4px;
      font-weight: 600;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    button {
      @include control.icon-button;
      font-size: 20px;
    }
  `,
})
export class SubjectLine {
  protected readonly room = inject(Room);
  protected readonly subject = inject(RoomSubject);

  constructor() {
    // The template asks for the icon by name, so it has to be registered; addIcons makes
    // createOutline known as create-outline.
    addIcons({ createOutline });
  }
}
