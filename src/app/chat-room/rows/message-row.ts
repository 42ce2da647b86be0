/*
 * Draws one chat message and decides what its reader can do with it. The row and a few switches
 * come in as inputs, and rowView weighs them against the settings of the room. The menu, the
 * delivery mark and the swipe options are derived from that result, so the component keeps no
 * state of its own. Actions leave through act, which passes the action's name and the row to
 * RowActions.
 */
import { Component, Injector, computed, inject, input } from '@angular/core';
import { SharedService } from '../../core/state/shared-service';
import { OutsideMarkup } from '../../core/ui/outside-markup';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AvatarDirective } from '../../shared-ui/avatar/avatar-directive';
import { LongPressDirective } from '../../shared-ui/long-press/long-press-directive';
import { OutOfOfficeStatusDirective } from '../../shared-ui/out-of-office-status/out-of-office-status-directive';
import { ShortDateTimeDirective } from '../../shared-ui/pipes/short-date-time';
import type { RowActionButton } from '../../shared-ui/row-actions/row-action-buttons';
import { SlidingRowComponent } from '../../shared-ui/row-actions/sliding-row-component';
import { getIonFlagClass } from '../../shared-ui/search-bar/message-marks';
import { TagsComponent } from '../../shared-ui/tags/tags-component';
import { MessageMenu } from '../actions/message-menu';
import { RoomChannel } from '../channel/room-channel';
import { isSystemMessage } from '../chat-message';
import type { ChatMessage } from '../chat-records';
import { fullImageUrl, withToken } from '../markup/file-urls';
import { MessageText } from '../markup/message-text';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';
import { RoomTags } from '../tagging/room-tags';
import { getDeletedDateTime } from './deletion';
import { FilterPipe } from './filter-pipe';
import { RowAction, RowActions } from './row-actions';
import { deliveryMark, priorityMarks, rowView } from './row-view';
import { UnsentMark } from './unsent-mark';

/**
 * The action's name doubles as icon and id, so an option carries the same word that RowActions
 * switches on.
 */
const swipeOption = (action: RowAction, label: string): RowActionButton => ({
  ...{ action, label, icon: action, id: action },
  ...{ slot: 'top', class: '', permission: '', show: true },
});
/**
 * Made once for the module, so rows share these objects and a recomputed list of options holds the
 * same entries.
 */
const reply = swipeOption('reply', 'BUTTONS.REPLY');
const flag = swipeOption('flag', 'BUTTONS.FLAG');

/** One message, the user's own or another member's, or one of the room's system messages. */
@Component({
  selector: 'app-message-row',
  imports: [
    AvatarDirective,
    FilterPipe,
    LongPressDirective,
    MessageText,
    OutOfOfficeStatusDirective,
    OutsideMarkup,
    ShortDateTimeDirective,
    SlidingRowComponent,
    TagsComponent,
    TranslatePipe,
    UnsentMark,
  ],
  templateUrl: './message-row.html',
  styleUrl: './message-row.scss',
  host: { '[class.bare]': 'isBare()' },
})
export class MessageRow {
  readonly row = input.required<ChatMessage>();
  /** Its place in the list. */
  readonly index = input(0);
  /** For the first frame: without its icons and the options that lie out of sight, which are slow. */
  readonly isBare = input(false);
  /** Messages are being ticked for tagging. */
  readonly isSelecting = input(false);
  readonly checked = input(false);
  /** Markup that shows in place of the message's own. */
  readonly translation = input<string>();

  private readonly channel = inject(RoomChannel);
  private readonly injector = inject(Injector);
  private readonly members = inject(RoomMembers);
  private readonly menu = inject(MessageMenu);
  protected readonly room = inject(Room);
  private readonly shared = inject(SharedService);
  private readonly switches = inject(RoomSwitches);
  protected readonly tags = inject(RoomTags);

  protected readonly messagePriorityData = priorityMarks;

  // Each is a computed of its own: a change in the room redraws only the rows whose value it changes.
  protected readonly isSystemMessage = computed(() => isSystemMessage(this.row()));
  /**
   * rowView returns a new object each time, so this counts as changed whenever it runs again.
   * Values such as hasMenu and mark are plain booleans or strings, and stop a change that makes no
   * difference to them.
   */
  protected readonly view = computed(() =>
    rowView(this.row(), {
      currentUser: this.room.currentUser,
      enableSign: this.switches.enableSign(),
      enableFlagging: this.switches.enableFlagging(),
      isSelecting: this.isSelecting(),
      isArchivedMessage: this.room.isArchivedMessage,
      takesReplies: this.room.takesReplies(),
    }),
  );
  /**
   * The menu's rules are asked only when the view allows a menu at all, which it does not for a
   * deleted message or while messages are being ticked.
   */
  protected readonly hasMenu = computed(
    () => this.view().hasMenu && this.menu.actionsOf(this.row()).length > 0,
  );
  /**
   * For somebody else's message the activity is never read, so news of it does not make those rows
   * compute again.
   */
  protected readonly mark = computed(() =>
    this.view().isOwn ? deliveryMark(this.row(), this.channel.lastUserActivity()) : undefined,
  );
  /**
   * Empty for a message that is deleted, still sending or among those to tick, since rowView then
   * refuses both.
   */
  protected readonly swipeOptions = computed(() => [
    ...(this.view().canReply ? [reply] : []),
    ...(this.view().canFlag ? [flag] : []),
  ]);
  protected readonly flagClass = computed(() => {
    // A missing flag becomes NaN, which is not above 0, so it gives no class, just as level 0
    // does.
    const level = Number(this.row().msg_flag);
    return level > 0 && this.switches.enableFlagging() ? getIonFlagClass(level) : '';
  });
  /**
   * Compared by content: an equal object that arrives anew would otherwise count as a change and
   * redraw the row.
   */
  protected readonly oooInfo = computed(
    () =>
      this.view().isOwn
        ? this.shared.userData()?.oooInfo
        : this.members.getOooInfo(this.row().userid),
    { equal: (a, b) => JSON.stringify(a) === JSON.stringify(b) },
  );
  /**
   * Follows the user's data, so the address is built again when the token changes. It is worked
   * out only when read.
   */
  protected readonly signatureUrl = computed(() =>
    withToken(fullImageUrl(this.row().sign), this.shared.userData()?.authenticationToken),
  );
  /**
   * When the deletion time is blank, getDeletedDateTime takes the moment at which this is
   * computed.
   */
  protected readonly deletion = computed(() => ({
    message: this.row().message,
    deletedOn: getDeletedDateTime(this.row().messageDeletedTime),
  }));

  /**
   * The cast checks nothing: a name that RowAction does not have matches no case in run, and
   * nothing happens.
   */
  protected act(action: string, event?: Event): void {
    // Not with the first row: it brings the services of all actions along.
    this.injector.get(RowActions).run(action as RowAction, this.row(), event);
  }

  protected longPressOptions(): void {
    // The same condition as for the menu itself, so a long press cannot open a sheet without
    // actions.
    if (this.hasMenu()) this.act('menu');
  }
}
