/*
 * Lets a user choose tags for a whole thread, saves them, and then patches the thread's row in the
 * inbox list. Adding runs through TagService first: fetch the tags on offer, choose, refuse
 * duplicates, save. Only a save that succeeds reaches the row. Removing sends no request from here
 * and changes just the row. Both ways end in InboxList.change with a patch made by withTagChange.
 */
import { Injectable, inject } from '@angular/core';
import { TagType } from '../../core/constants/chat-enumerations';
import { Pages } from '../../core/helpers/pages';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { InboxThread } from '../store/inbox.records';
import { withTagChange } from '../store/thread-changes';
import { TagService } from '../tagging/tag-service';
import { InboxList } from './inbox-list';

const threadTagsOf = (thread: InboxThread | undefined) =>
  thread?.messageTagList?.filter(({ type }) => type === TagType.THREAD) ?? [];

/** Puts tags on a whole thread, and takes removed ones off its row. */
@Injectable()
export class ThreadTagging {
  private readonly common = inject(CommonService);
  private readonly list = inject(InboxList);
  private readonly pages = inject(Pages);
  private readonly tags = inject(TagService);
  private readonly texts = inject(TextService);

  async manageTags({ chatroomId }: InboxThread): Promise<void> {
    // Taken before the first await: read later, `current` could already be another page, and the
    // chooser would open over a page where nobody asked for it.
    const page = this.pages.current;
    const offered = await this.tags.fetchTags({ withoutIntegration: true, forOwnAudience: true });
    if (!offered?.length || page.isLeft()) return;
    const tags = await this.tags.chooseTags(offered, {
      headerTitle: this.texts.translate('TITLES.MANAGE_TAGS'),
      infoMsg: this.texts.translate('MESSAGES.SHOW_ONLY_INTEGRATION_DISABLED_TAGS'),
      buttons: { selectAll: false, clearAll: true, done: true },
    });
    if (!tags?.length) return;
    // The thread is looked up again by its id, since its row may have changed while the chooser
    // was open. A thread that has left the list counts as having no tags.
    if (this.tags.refuseDuplicates(tags, threadTagsOf(this.list.find(chatroomId)))) return;
    if (!(await this.tags.addChatTags({ chatroomId, tags }))) return;

    this.common.showMessage('MESSAGES.THREAD_TAGGED_SUCCESSFULLY');
    // threadTagsOf counts only tags of type THREAD, so each chosen tag gets that type here. Its id
    // becomes a number: '12' turns into 12.
    const inboxTags = tags.map((tag) => ({ ...tag, id: Number(tag.id), type: TagType.THREAD }));
    this.list.change(chatroomId, (thread) => withTagChange(thread, { inboxTags }));
  }

  removeMessageTags(removedInboxTagId: number | string, roomId: number): void {
    this.list.change(roomId, (thread) => withTagChange(thread, { removedInboxTagId }));
  }
}
