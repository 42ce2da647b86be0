import {
  ChangeDetectorRef,
  Component,
  ElementRef,
  afterNextRender,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircle, arrowDown, close, send } from 'ionicons/icons';
import { AppConstants, MessagePriority } from '../../core/constants/app-constants';
import { isAtDesk, sendsMessage } from '../../core/helpers/at-desk';
import { OpenOverlays } from '../../core/ui/open-overlays';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { MessageCenterService } from '../../message-center';
import { AvatarDirective } from '../../shared-ui/avatar/avatar-directive';
import { AttachedFiles } from '../attachments/attached-files';
import { AttachmentMenu } from '../attachments/attachment-menu';
import { AttachmentPreviews } from '../attachments/attachment-previews';
import { RoomChannel } from '../channel/room-channel';
import type { ChatParticipant } from '../chat-records';
import { EmojiButton } from '../emoji/emoji-button';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { RoomSwitches } from '../page/room-switches';
import { Urgency } from '../reply-window/urgency';
import { isInQuote, mentionChip, removeQuoteAt, wordJoiner } from './composer-markup';
import { ContenteditableModel } from './contenteditable-model';
import { Draft } from './draft';
import { membersNamed, mentionQuery } from './mention-query';

/** The box in which a message is written, with all that goes into it. */
@Component({
  selector: 'app-composer',
  imports: [
    AttachmentMenu,
    AttachmentPreviews,
    AvatarDirective,
    ContenteditableModel,
    EmojiButton,
    IonIcon,
    TranslatePipe,
  ],
  templateUrl: './composer.html',
  styleUrl: './composer.scss',
  host: { '[class.disable-virtual]': 'isUnreachable()' },
})
export class Composer {
  private readonly changes = inject(ChangeDetectorRef);
  private readonly files = inject(AttachedFiles);
  private readonly members = inject(RoomMembers);
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly urgency = inject(Urgency);
  private readonly switches = inject(RoomSwitches);
  protected readonly draft = inject(Draft);
  protected readonly typingText = inject(RoomChannel).typingText;

  private readonly box = viewChild.required<ElementRef<HTMLElement>>('box');
  /** The "@" and what was typed behind it; a tap on the list takes the selection away. */
  private savedRange?: Range;
  /** Where the caret stood when the box lost it. */
  private leftAt?: Range;
  private readonly query = signal<string | undefined>(undefined);

  protected readonly priorities = MessagePriority;
  protected readonly activeMention = signal(0);
  protected readonly filteredMentionUsers = computed(() => {
    const query = this.query();
    return query === undefined ? [] : membersNamed(this.members.mentionUsers(), query);
  });
  /** The other side has no account, and the organisation sends no links. */
  protected readonly isUnreachable = computed(
    () =>
      this.members.chatWithUserType() === AppConstants.virtualUser &&
      !this.switches.applessMessaging(),
  );
  protected readonly placeholder = computed(() => {
    if (this.files.filesInMemory().length > 0) return 'PLACEHOLDERS.ADD_COMMENT';
    return this.isUnreachable() ? 'PLACEHOLDERS.VIRTUAL_CHAT_DISABLED' : 'PLACEHOLDERS.TYPE_HERE';
  });
  /** An emptied box keeps a line break in some browsers. */
  protected readonly isEmpty = computed(() => ['', '<br>'].includes(this.draft.message()));

  constructor() {
    addIcons({ alertCircle, arrowDown, close, send });
    // Who opens an empty room has come to write. The page may still be sliding in.
    const isEmptyRoom = !inject(RoomHistory).getLastMessage();
    const overlays = inject(OpenOverlays);
    afterNextRender(() => {
      if (isEmptyRoom || (isAtDesk() && !overlays.isAnyOpen())) this.moveCursorToEnd();
    });
    this.draft.added$.pipe(takeUntilDestroyed()).subscribe(() => {
      // The next key may come before the next frame, and phones open their keyboard only for a
      // focus that comes with the tap.
      this.changes.detectChanges();
      this.moveCursorToEnd();
    });
    this.draft.resumed$.pipe(takeUntilDestroyed()).subscribe(() => this.moveCursorBack());
  }

  protected leave(): void {
    const selection = document.getSelection();
    this.leftAt = selection?.rangeCount ? selection.getRangeAt(0).cloneRange() : undefined;
    this.draft.leave();
  }

  protected take(markup: string): void {
    this.draft.write(markup);
    this.messageCenterService.userTyping();
    this.onMessageInput();
  }

  protected async sendMessage(): Promise<void> {
    this.query.set(undefined);
    const asksUrgency = this.urgency.isShowDoubleVerification();
    if (asksUrgency && !(await this.urgency.askUrgency())) return;
    this.draft.sendMessage();
    // The next key may come before the next frame, and would bring back what has just gone.
    this.changes.detectChanges();
  }

  protected onMessageInput(): void {
    const selection = document.getSelection();
    if (this.switches.isPatient || !selection?.rangeCount) return;
    const { startContainer: node, startOffset: caret } = selection.getRangeAt(0);
    const isTyped = node instanceof Text && this.box().nativeElement.contains(node);
    const found = isTyped ? mentionQuery(node.data.slice(0, caret)) : undefined;
    this.query.set(found?.query);
    this.activeMention.set(0);
    if (!found) return;
    this.savedRange = new Range();
    this.savedRange.setStart(node, found.start);
    this.savedRange.setEnd(node, caret);
  }

  protected userSelectHandle(member: ChatParticipant): void {
    const box = this.box().nativeElement;
    const range = this.savedRange;
    this.query.set(undefined);
    if (!range || !box.contains(range.startContainer)) return;
    range.deleteContents();
    range.insertNode(new Text(wordJoiner));
    range.insertNode(mentionChip(member));
    this.draft.write(box.innerHTML);
    this.moveCursorToEnd();
  }

  protected onKey(event: KeyboardEvent): void {
    if (event.isComposing) return;
    if (event.target !== this.box().nativeElement) {
      if (['Enter', ' '].includes(event.key)) this.onTap(event);
      return;
    }
    const offered = this.filteredMentionUsers();
    if (offered.length === 0) {
      if (!sendsMessage(event) || this.isUnreachable()) return;
      event.preventDefault();
      void this.sendMessage();
      return;
    }
    const step = (by: number) =>
      this.activeMention.update((at) => (at + by + offered.length) % offered.length);
    if (event.key === 'ArrowDown') step(1);
    else if (event.key === 'ArrowUp') step(-1);
    else if (event.key === 'Escape') this.query.set(undefined);
    else if (event.key === 'Enter')
      this.userSelectHandle(offered.at(this.activeMention()) ?? offered[0]);
    else return;
    event.preventDefault();
    document
      .getElementById(`mention-${this.activeMention()}`)
      ?.scrollIntoView({ block: 'nearest' });
  }

  protected onTap(event: Event): void {
    const tapped = event.target as Element;
    // A link in a quote would leave the app, and the draft with it.
    if (tapped.closest('a, .close')) event.preventDefault();
    if (removeQuoteAt(tapped)) this.draft.write(this.box().nativeElement.innerHTML);
    else if (!isInQuote(tapped)) return;
    // There is no caret in a quote, so nothing that is typed there would arrive.
    this.moveCursorToEnd();
  }

  private moveCursorBack(): void {
    const range = this.leftAt;
    const box = this.box().nativeElement;
    // If its text has been replaced meanwhile, the range has moved to the start of the box.
    const isInText = range?.endContainer instanceof Text && box.contains(range.endContainer);
    if (!isInText) return this.moveCursorToEnd();
    box.focus({ preventScroll: true });
    document.getSelection()?.collapse(range.endContainer, range.endOffset);
  }

  private moveCursorToEnd(): void {
    const box = this.box().nativeElement;
    box.focus({ preventScroll: true });
    const selection = document.getSelection();
    selection?.selectAllChildren(box);
    selection?.collapseToEnd();
    box.scrollTop = box.scrollHeight;
  }
}
