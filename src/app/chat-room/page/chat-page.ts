/*
 * Lays out one chat room and gives it an injector scope of its own: the services under providers
 * are made for this page, share its state among themselves and are destroyed with it. The class
 * adds little more than a typing flag and the signals its template reads. The constructor wakes
 * services that must react from the start, and Ionic's view hooks tell RoomVisit when the page is
 * entered and left.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { escapeHtml } from '../../core/helpers/escape-html';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ForwardButton } from '../actions/forward-button';
import { MessageDeletion } from '../actions/message-deletion';
import { MessageFlagging } from '../actions/message-flagging';
import { MessageMenu } from '../actions/message-menu';
import { AttachedFiles } from '../attachments/attached-files';
import { RoomPush } from '../attachments/room-push';
import { RoomCalls } from '../calls/room-calls';
import { RoomChannel } from '../channel/room-channel';
import { ComposerArea } from '../composer/composer-area';
import { Draft } from '../composer/draft';
import { PatientLine } from '../header/patient-line';
import { RoomBar } from '../header/room-bar';
import { ChatRows } from '../history/chat-rows';
import { RoomHistory } from '../history/room-history';
import { MessageInfo } from '../info/message-info';
import { InviteButton } from '../invitation/invite-button';
import { RoomMembers } from '../members/room-members';
import { ReadReceipts } from '../receipts/read-receipts';
import { RowReaders } from '../receipts/row-readers';
import { ReplyWindow } from '../reply-window/reply-window';
import { Urgency } from '../reply-window/urgency';
import { MessageList } from '../rows/message-list';
import { RowActions } from '../rows/row-actions';
import { MessageSigning } from '../signing/message-signing';
import { MessageTagging } from '../tagging/message-tagging';
import { RoomTags } from '../tagging/room-tags';
import { SelectionBar } from '../tagging/selection-bar';
import { TagSelection } from '../tagging/tag-selection';
import { RoomTranslation } from '../translation/room-translation';
import { FirstRows } from './first-rows';
import { Room } from './room';
import { RoomSwitches } from './room-switches';
import { RoomThread } from './room-thread';
import { RoomTitle } from './room-title';
import { RoomVisit } from './room-visit';

/** One chat room. It only lays out: the services that it provides do the work, and end with it. */
@Component({
  selector: 'app-chat-page',
  // prettier-ignore
  imports: [
    ComposerArea,
    FooterComponent,
    ForwardButton,
    HeaderComponent,
    InviteButton,
    LoadFailureComponent,
    MessageList,
    PatientLine,
    RoomBar,
    SelectionBar,
    TranslatePipe,
  ],
  // prettier-ignore
  providers: [
    AttachedFiles,
    Draft,
    FirstRows,
    MessageDeletion,
    MessageFlagging,
    MessageInfo,
    MessageMenu,
    MessageSigning,
    MessageTagging,
    ReadReceipts,
    ReplyWindow,
    { provide: ChatRows, useExisting: RoomHistory },
    Room,
    RoomCalls,
    RoomChannel,
    RoomHistory,
    RoomMembers,
    RoomPush,
    RoomSwitches,
    RoomTags,
    RoomThread,
    RoomTitle,
    RoomTranslation,
    RoomVisit,
    RowActions,
    RowReaders,
    TagSelection,
    Urgency,
  ],
  templateUrl: './chat-page.html',
  styleUrl: './chat-page.scss',
  host: {
    '[class.typing]': 'isTyping()',
    '(focusin)': 'isTyping.set($any($event.target).isContentEditable)',
    '(focusout)': 'isTyping.set(false)',
  },
})
export class ChatPage {
  /**
   * Driven by the host's focus events, which bubble up from the elements inside: true while an
   * editable element has the focus. Moving from one field to another fires focusout before
   * focusin, so the flag ends on what the new field says.
   */
  protected readonly isTyping = signal(false);
  /**
   * Just the signal is kept, as nothing else of FirstRows is used here.
   */
  protected readonly areRowsDrawn = inject(FirstRows).areDrawn;
  /**
   * This page's own instance, from the providers above. RoomMembers and the other services beside
   * it that inject Room get the same one, so they agree on which room they serve.
   */
  protected readonly room = inject(Room);
  protected readonly selection = inject(TagSelection);
  protected readonly switches = inject(RoomSwitches);
  /**
   * Its isLoaded stays false until a first answer has come, which keeps awaitsComposer true in a
   * room that is neither archived nor a broadcast. A failed request leaves it false as well.
   */
  private readonly members = inject(RoomMembers);
  protected readonly visit = inject(RoomVisit);

  /** Whether there is one depends on the members, who are not asked for in a broadcast. */
  protected readonly awaitsComposer = computed(
    () =>
      !this.room.isArchivedMessage &&
      !(this.room.isBroadcast() ? this.areRowsDrawn() : this.members.isLoaded()),
  );

  /** The header takes markup, and people choose their own names. */
  protected readonly escapeHtml = escapeHtml;

  /**
   * Angular creates a provided service when it is first injected, not together with the page.
   * These five are kept in no field because nothing here calls them; without its line, a service
   * would not exist until something else asked for it, and would miss what happened before.
   */
  constructor() {
    // These listen before anything calls them.
    inject(MessageSigning);
    inject(RoomCalls);
    inject(RoomTags);
    inject(RoomTitle);
    inject(RowReaders);
  }

  /**
   * Ionic calls this each time the page is about to be shown, also on the return to a page kept in
   * the stack, when the constructor doesn't run again. What belongs to each visit therefore starts
   * here.
   */
  ionViewWillEnter(): void {
    this.visit.enter();
  }

  /**
   * Leaving isn't the end of the page: when another is opened on top, Ionic keeps this one with
   * its services. So enter can follow leave on the same RoomVisit.
   */
  ionViewWillLeave(): void {
    this.visit.leave();
  }
}
