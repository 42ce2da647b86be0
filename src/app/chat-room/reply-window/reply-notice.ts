/*
 * Chooses at most one notice from the state of the reply window. While replying is allowed, it
 * speaks up only if a message would alert nobody. Once replying is closed, a message already begun
 * gets the hint to finish it; otherwise the notice gives the reason, either closed hours or a chat
 * that takes no replies. Only the latter can offer a button for a new chat.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chatbubbleEllipsesOutline } from 'ionicons/icons';
import { NewChat } from '../../core/inbox/new-chat';
import { PermissionService } from '../../core/permissions/permission-service';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ReplyWindow } from './reply-window';

/** Tells a patient that nobody may read what she writes now, or why she can't write. */
@Component({
  selector: 'app-reply-notice',
  imports: [IonIcon, TranslatePipe],
  template: `
    @if (!replyWindow.isEnabledDoNotReplySection()) {
      @if (replyWindow.alertsNobody()) {
        <p class="above-box" role="status">{{ 'MESSAGES.READ_WHEN_WE_OPEN' | translate }}</p>
      }
    } @else if (isWriting()) {
      <p class="above-box" role="status">{{ 'MESSAGES.FINISH_YOUR_MESSAGE' | translate }}</p>
    } @else {
      <div>
        @if (replyWindow.isRestrictToBranchHour()) {
          <p role="status">{{ 'MESSAGES.CLOSED_FOR_NOW' | translate }}</p>
        } @else {
          <p role="status">
            {{ 'MESSAGES.DO_NOT_REPLY_THIS_MESSAGE_PATIENT' | translate: whom() }}
            @if (offersNewChat) {
              {{ 'MESSAGES.NEW_CHAT' | translate }}
            }
          </p>
          @if (offersNewChat) {
            <button type="button" (click)="newChat.newMessageAction()">
              <ion-icon name="chatbubble-ellipses-outline" aria-hidden="true" />
              {{ 'BUTTONS.CHAT' | translate }}
            </button>
          }
        }
      </div>
    }
  `,
  styleUrl: './reply-notice.scss',
})
export class ReplyNotice {
  /** What has been begun may be finished and sent. */
  readonly isWriting = input(false);
  /**
   * May be missing or empty; the text then speaks of the care team.
   */
  readonly clinicianName = input<string>();

  private readonly texts = inject(TextService);
  protected readonly newChat = inject(NewChat);
  protected readonly replyWindow = inject(ReplyWindow);
  /**
   * Asked once at creation, so the button and its sentence appear or stay away together.
   */
  protected readonly offersNewChat = inject(PermissionService).showNewMessage();
  /**
   * The parameters for the translated sentence, worked out again when the name changes.
   */
  protected readonly whom = computed(() => ({
    clinicianName: this.clinicianName() || this.texts.translate('LABELS.YOUR_CARE_TEAM'),
  }));

  constructor() {
    // The template names the icon by a string, which finds its picture only once it is registered.
    addIcons({ chatbubbleEllipsesOutline });
  }
}
