/*
 * Shows the room's message mode and lets it be switched where that is possible. A click goes
 * through switchApplessMode, which checks the user and asks for confirmation, and then
 * processApplessMode, which sends the new mode to the server. The room's record changes only after
 * the server reports success, so the icon doesn't run ahead of it.
 */
import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { globeOutline, phonePortraitOutline } from 'ionicons/icons';
import { catchError, throwError } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { HttpService } from '../../core/http/http-service';
import { isUnanswered } from '../../core/http/request-failure';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';

/** It looks like a telephone, so each button says what becomes of the messages. */
const questions = {
  toLinks: {
    message: 'MESSAGES.CHANGE_MESSAGE_MODE_TO_APPLESS',
    refusal: 'BUTTONS.KEEP_IN_APP',
    deed: 'BUTTONS.SEND_AS_LINKS',
  },
  toApp: {
    message: 'MESSAGES.CHANGE_MESSAGE_MODE_TO_INAPP',
    refusal: 'BUTTONS.KEEP_LINKS',
    deed: 'BUTTONS.SEND_IN_APP',
  },
};

/** Shows whether the room's messages come in the app or as links, and lets its creator switch. */
@Component({
  selector: 'app-link-mode-button',
  imports: [IonIcon, TranslatePipe],
  template: `
    @if (isSwitchable()) {
      @let label = isOn() ? 'BUTTONS.SWITCH_TO_IN_APP' : 'BUTTONS.SWITCH_TO_APPLESS';
      <button
        type="button"
        [title]="label | translate"
        [attr.aria-label]="label | translate"
        (click)="switchApplessMode()"
      >
        <ion-icon [name]="isOn() ? 'globe-outline' : 'phone-portrait-outline'" aria-hidden="true" />
      </button>
    } @else {
      <ion-icon class="mark" name="globe-outline" aria-hidden="true" />
    }
  `,
  styles: `
    @use 'control-styles' as control;

    button {
      @include control.icon-button;
    }

    .mark {
      display: block;
      margin: 0 8px;
      color: var(--vorabel-field-line);
      font-size: 20px;
    }
  `,
})
export class LinkModeButton {
  private readonly common = inject(CommonService);
  /**
   * The service that asks; the texts it is given come from the constant of the same name, which is
   * reached without this.
   */
  private readonly questions = inject(Questions);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly members = inject(RoomMembers);
  private readonly room = inject(Room);
  private readonly switches = inject(RoomSwitches);

  /**
   * The room's own signal, not a copy, so the button follows changes made elsewhere.
   */
  protected readonly isOn = this.room.enableApplessMode;
  /** Somebody without an account can be reached by links only. */
  protected readonly isSwitchable = computed(
    () => this.switches.applessMessaging() && !this.members.isVirtualUserExist(),
  );

  constructor() {
    addIcons({ globeOutline, phonePortraitOutline });
  }

  /**
   * Only the room's creator gets as far as the question; others see a message and nothing is sent.
   */
  protected async switchApplessMode(): Promise<void> {
    if (this.room.createdUser() !== this.room.currentUser) {
      return this.common.showMessage('ERROR_MESSAGES.APPLESS_MESSAGE_MODE_NO_PRIVILEGE');
    }
    // Read once before the wait, so the request matches the question the user answered even if the
    // mode changes meanwhile. On becomes 0 and off becomes 1.
    const wasOn = this.isOn();
    const isSure = await this.questions.ask(wasOn ? questions.toApp : questions.toLinks);
    if (isSure) await this.processApplessMode(Number(!wasOn));
  }

  /**
   * A request that got no answer keeps its own error, while any other failure is replaced by the
   * refusal text of this feature.
   */
  private async processApplessMode(appLessMode: number): Promise<void> {
    const refusal = { message: 'ERROR_MESSAGES.APPLESS_MESSAGE_MODE_UPDATE_FAILED' };
    const request = this.http
      .doPost<{ success?: boolean; message?: string }>({
        endpoint: ApiEndpoints.applessChatMode,
        version: AppConstants.apiVersions.apiV5,
        payload: { appLessMode, chatRoomId: String(this.room.roomId) },
        context: untold,
      })
      .pipe(catchError((error) => throwError(() => (isUnanswered(error) ? error : refusal))));
    // Compares the room's current mode with the one asked for: for 1 it holds once isOn is true.
    // It is a function so that the mode is read when it is called, not when the request is built.
    const isDone = () => this.isOn() === Boolean(appLessMode);
    const answer = await this.failure.answerOf(request, isDone);
    // An answer without success shows the server's message. Without any answer neither branch
    // runs, and the record stays as it was.
    if (answer?.success) this.room.updateRecord({ appLessMode });
    else if (answer) this.failure.show(answer.message);
  }
}
