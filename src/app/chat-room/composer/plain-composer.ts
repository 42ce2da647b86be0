import {
  Component,
  ElementRef,
  afterNextRender,
  computed,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { sendsMessage } from '../../core/helpers/at-desk';
import { focusAtStart } from '../../core/helpers/focus-at-start';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { MessageCenterService } from '../../message-center';
import { RoomChannel } from '../channel/room-channel';
import { ReplyNotice } from '../reply-window/reply-notice';
import { ReplyWindow } from '../reply-window/reply-window';
import { begunMessage } from './begun-message';
import { RoomDrafts } from './room-drafts';

/**
 * The box of a chat that another area shows in a modal, for text alone. It knows by itself when a
 * patient can't write, or writes to nobody, so that no such chat forgets to say so.
 */
@Component({
  selector: 'app-plain-composer',
  imports: [ReplyNotice, TranslatePipe],
  providers: [ReplyWindow],
  templateUrl: './plain-composer.html',
  styleUrl: './plain-composer.scss',
})
export class PlainComposer {
  readonly roomId = input.required<number>();
  /** False when nothing was sent, and the text stays in the box. */
  readonly send = input.required<(text: string) => boolean>();

  private readonly drafts = inject(RoomDrafts);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly replyWindow = inject(ReplyWindow);
  private readonly box = viewChild<ElementRef<HTMLElement>>('box');

  protected readonly channel = inject(RoomChannel);
  protected readonly messageCenterService = inject(MessageCenterService);
  /** What is half written waits here for the next time. */
  protected readonly draft = computed(() => this.drafts.of(this.roomId(), 'visit'));
  private readonly hasContent = computed(() => this.draft().hasContent());
  protected readonly isWriting = begunMessage(this.hasContent);
  protected readonly mayWrite = computed(
    () => this.isWriting() || !this.replyWindow.isEnabledDoNotReplySection(),
  );

  constructor() {
    afterNextRender(() => this.focusBox());
  }

  /** The modal takes the focus as it opens. */
  private focusBox(): void {
    const modal = this.host.closest('ion-modal');
    modal?.addEventListener('didPresent', () => {
      const box = this.box();
      if (box) focusAtStart(box.nativeElement);
    });
  }

  protected leave(): void {
    this.isWriting.set(this.hasContent());
  }

  protected onKey(event: KeyboardEvent): void {
    if (!sendsMessage(event)) return;
    event.preventDefault();
    this.sendMessage();
  }

  protected sendMessage(): void {
    const draft = this.draft();
    if (!this.send()(draft.message())) return;
    draft.write({ message: '' });
    this.isWriting.set(false);
  }
}
