/*
 * Decides what stands below the messages of a room. It gathers the state of the room, its members,
 * the reply window and the urgency question into one set of flags, lets replyArea choose an area
 * from them, and then overrides that choice for a writer who has already begun. Since the choice
 * is a computed signal, it follows the signals it reads without any call from outside.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { arrowUndoOutline, chatbubbleEllipsesOutline } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { NewChat } from '../../core/inbox/new-chat';
import { SessionService } from '../../core/session/session-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { hasPatientRole } from '../members/member-lists';
import { RoomMembers } from '../members/room-members';
import { OutOfOffice } from '../out-of-office/out-of-office';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';
import { ReplyNotice } from '../reply-window/reply-notice';
import { clinicianInTitle } from '../reply-window/reply-rules';
import { ReplyWindow } from '../reply-window/reply-window';
import { Urgency } from '../reply-window/urgency';
import { UrgencyAnswer } from '../reply-window/urgency-answer';
import { Composer } from './composer';
import { Draft } from './draft';
import { MaskedReply } from './masked-reply';
import { replyArea } from './reply-area';

/** What stands below the messages: the composer, or the reason why there is none. */
@Component({
  selector: 'app-composer-area',
  imports: [Composer, IonIcon, OutOfOffice, ReplyNotice, TranslatePipe, UrgencyAnswer],
  providers: [MaskedReply],
  templateUrl: './composer-area.html',
  styleUrl: './composer-area.scss',
})
export class ComposerArea {
  /** While messages are ticked for tagging, the bar for that takes its place. */
  readonly multiTagSelectionIsActive = input(false);

  /**
   * Composer injects Draft too and provides none of its own, so both work on the same draft.
   */
  private readonly draft = inject(Draft);
  private readonly newChat = inject(NewChat);
  private readonly session = inject(SessionService);
  /**
   * Comes from this component's own providers, so it lives and ends with this area.
   */
  protected readonly maskedReply = inject(MaskedReply);
  protected readonly members = inject(RoomMembers);
  private readonly replyWindow = inject(ReplyWindow);
  protected readonly room = inject(Room);
  private readonly switches = inject(RoomSwitches);
  protected readonly urgency = inject(Urgency);

  protected readonly urgent = AppConstants.configFalse;
  protected readonly notUrgent = AppConstants.configTrue;

  /**
   * Uses isChatHasClose, which is declared further down. That works because a computed runs when
   * it is first read, not while the fields are being set.
   */
  protected readonly shown = computed(() => {
    const { replyWindow, room } = this;
    if (this.multiTagSelectionIsActive()) return 'nothing';
    // For a patient in a general message or group, isChatHasClose holds with at most one member,
    // or, outside a message group, when all members have the patient role. It stays false until
    // the members are loaded, so a list that is still empty doesn't close the chat.
    const area = replyArea({
      isArchived: room.isArchived(),
      isBroadcast: room.isBroadcast(),
      isGeneralMessageOrGroup: room.isGeneralMessageOrGroup(),
      memberCount: this.members.roomUsers().length,
      isEnabledDoNotReplySection: replyWindow.isEnabledDoNotReplySection(),
      isShowDoubleVerification: this.urgency.isShowDoubleVerification(),
      isChatHasClose: this.isChatHasClose(),
      isVirtualPatient: this.switches.isPatient && !!this.session.userData()?.isVirtual,
      canReplyForMaskedMessage: room.canReplyForMaskedMessage(),
    });
    // The hour must not take the box from somebody who is writing.
    const mayFinish = ['doNotReply', 'urgency'].includes(area) && this.draft.isBegun();
    // With a begun draft, "doNotReply" and "urgency" become "composer"; other areas stand, draft
    // or not.
    return mayFinish ? 'composer' : area;
  });
  /** Nobody of the clinic would read what a patient writes to her relatives alone. */
  private readonly isChatHasClose = computed(
    () =>
      this.switches.isPatient &&
      this.room.isGeneralMessageOrGroup() &&
      this.members.isLoaded() &&
      (this.members.roomUsers().length <= 1 ||
        (!this.room.isMsgGrp() && this.members.roomUsers().every(hasPatientRole))),
  );
  /**
   * An empty name falls through to the title as well.
   */
  protected readonly clinicianName = computed(
    () => this.members.clinicianName() || clinicianInTitle(this.room.title()),
  );

  constructor() {
    addIcons({ arrowUndoOutline, chatbubbleEllipsesOutline });
  }

  protected statNewChatMessage(): void {
    this.newChat.newMessageAction();
  }
}
