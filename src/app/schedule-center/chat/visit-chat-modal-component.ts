/*
 * Shows one visit's chat inside a modal, from opening the room to leaving it. `VisitChat` supplies
 * the messages and `RoomChannel` the room's last activity; both are provided here, so each opened
 * modal has its own pair, and `ChatRows` resolves to that same `VisitChat`. The rows for the
 * template are computed from these two and the signed-in user. A failure or a missing room id ends
 * in `goBack`, which leaves the room and then dismisses the modal.
 */
import { Component, ElementRef, OnInit, computed, inject, input, viewChild } from '@angular/core';
import { ChatRows, MessageText, PlainComposer, RoomChannel, UnsentMark } from '../../chat-room';
import { SkeletonType } from '../../core/constants/enumerations';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AvatarDirective } from '../../shared-ui/avatar/avatar-directive';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { OutOfOfficeStatusDirective } from '../../shared-ui/out-of-office-status/out-of-office-status-directive';
import { ShortDateTimeDirective } from '../../shared-ui/pipes/short-date-time';
import { SkeletonLoaderComponent } from '../../shared-ui/skeleton-loader/skeleton-loader-component';
import { deletionLines, markOf } from './chat-row-view';
import { VisitChat } from './visit-chat';

/** Text messages between the people of one visit. */
@Component({
  selector: 'app-chat-modal',
  imports: [
    AvatarDirective,
    HeaderPlainComponent,
    MessageText,
    OutOfOfficeStatusDirective,
    PlainComposer,
    ShortDateTimeDirective,
    SkeletonLoaderComponent,
    TranslatePipe,
    UnsentMark,
  ],
  providers: [RoomChannel, VisitChat, { provide: ChatRows, useExisting: VisitChat }],
  templateUrl: './visit-chat-modal-component.html',
  styleUrl: './visit-chat-modal-component.scss',
})
export class VisitChatModalComponent implements OnInit {
  readonly chatroomId = input<number>();
  /** For whoever acts for several patients, whose chats are with the same nurses. */
  readonly patientName = input<string>();

  private readonly common = inject(CommonService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly user = inject(SharedService).userData;
  private readonly scroller = viewChild<ElementRef<HTMLElement>>('scroller');

  protected readonly channel = inject(RoomChannel);
  protected readonly chat = inject(VisitChat);
  protected readonly chatSkeleton = SkeletonType.CHAT;
  /**
   * An arrow function keeps `this` when the template hands it on as a value.
   */
  protected readonly send = (text: string) => this.chat.sendMessage(text);

  /**
   * Until there are messages, null or undefined gives an empty list.
   */
  protected readonly rows = computed(() =>
    (this.chat.chatMessages() ?? []).map((row) => {
      // Compared as numbers; without a user, `Number(undefined)` is NaN, which equals nothing, so
      // no row counts as own.
      const isOwn = row.userid === Number(this.user()?.userId);
      return {
        row,
        isOwn,
        mark: isOwn ? markOf(row, this.channel.lastUserActivity()) : undefined,
        oooInfo: isOwn ? this.user()?.oooInfo : undefined,
        deletion: deletionLines(row),
      };
    }),
  );

  ngOnInit(): void {
    // Read here because inputs aren't set yet in the constructor.
    const roomId = this.chatroomId();
    // Subscribed before `open`, so that a failure during opening is heard too.
    this.chat.failed$.subscribe(() => this.goBack());
    // The list scrolls from its end, so earlier messages come in without moving the others.
    this.chat.endWanted$.subscribe(() => this.scroller()?.nativeElement.scrollTo({ top: 0 }));
    // An id of 0 counts as missing as well.
    if (roomId) this.chat.open(roomId);
    else this.goBack();
  }

  protected showMessageFailedPopover(): void {
    this.common.showMessage('MESSAGES.SENDING_DISCONNECTED_MESSAGE', { isFailure: false });
  }

  protected goBack(): void {
    this.channel.leaveChatRoom();
    // Null when the component stands outside a modal; then only the room is left.
    const modal = this.host.closest('ion-modal');
    // A failure may come before the modal has opened, when it can't be dismissed yet.
    modal?.addEventListener('didPresent', () => void modal.dismiss(false));
    // Closes a modal that is already open; the listener above serves one that has yet to present
    // itself. Both hand `false` to whoever awaits the dismissal.
    void modal?.dismiss(false);
  }
}
