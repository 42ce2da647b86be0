/*
 * Lists the topics of a message group or of a patient's discussion group and closes with one of
 * them or with a new name. The shared people search does the paging and calls `fetchGroupTopics`,
 * which also records a refusal by the server in `errorMessage`. What may be offered as new follows
 * from the search text, the loaded rows and that error together. `submit` gathers the tick and the
 * text into a `SelectTopicResult`, while `cancel` closes with nothing.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ChatIdentifierKey } from '../../core/constants/chat-enumerations';
import type { Id } from '../../core/helpers/ids';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { readRows, withTexts } from '../../core/http/read-rows';
import { usersPerPage } from '../../core/people/user-row';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { PeoplePage, PeopleSearch } from '../people-search/people-search';
import { PeopleSearchComponent } from '../people-search/people-search-component';
import { NewChatClient } from './new-chat-client';
import { Flag, GroupTopic } from './new-chat.records';

/** A message group, or the patient of a discussion group. */
export type TopicGroup = { groupName: string } & Partial<Record<ChatIdentifierKey, Id>>;

/**
 * `topic` and `newTopicName` exclude each other: with a topic from the list the name is empty.
 */
export interface SelectTopicResult {
  chatRoomId?: Id;
  newTopicName: string;
  selectedGroup: TopicGroup;
  topic?: GroupTopic;
  topics: readonly GroupTopic[];
  isParticipant?: Flag;
}

/** Picks one of a group's topics, or takes the search text as a new one. */
@Component({
  selector: 'app-select-topic',
  imports: [HeaderPlainComponent, PeopleSearchComponent, TranslatePipe],
  templateUrl: './select-topic-component.html',
  styleUrl: './new-chat.scss',
})
export class SelectTopicComponent {
  readonly selectedGroup = input.required<TopicGroup>();
  /**
   * The property of `selectedGroup` that holds the id to ask with. It also tells a message group
   * from a discussion group.
   */
  readonly identifier = input.required<ChatIdentifierKey>();
  readonly admissionId = input<Id>();

  private readonly client = inject(NewChatClient);
  private readonly modals = inject(Modals);

  protected readonly search = new PeopleSearch<GroupTopic>({
    fetchPage: (page) => this.fetchGroupTopics(page),
    idOf: ({ chatRoomId }) => chatRoomId,
  });
  protected readonly searchText = computed(() => this.search.searchText().trim());
  /** The server's words when it has refused the list. */
  protected readonly errorMessage = signal('');
  /** Each search starts with nothing ticked. */
  protected readonly ticked = linkedSignal<unknown, GroupTopic | 'new' | undefined>({
    source: this.search.list.query,
    // The new query itself does not matter. Its change alone resets the tick, which might
    // otherwise point to a topic no longer listed.
    computation: () => undefined,
  });

  /** Not before the answer: the topic may be there already. */
  protected readonly showNewTopic = computed(() => {
    const { list } = this.search;
    // Trimmed and in lower case, so "Diet " is not offered as new beside an existing "diet". Only
    // the pages loaded so far are compared.
    const name = this.searchText().toLowerCase();
    const isAnswered = list.pageCount() > 0 && !this.errorMessage();
    return (
      !!name && isAnswered && !list.rows().some(({ subject }) => subject.toLowerCase() === name)
    );
  });
  /**
   * Stays blank during a search and after a refusal, so that having no topics is claimed only for
   * the full list.
   */
  protected readonly emptyText = computed(() =>
    this.searchText() || this.errorMessage() ? '' : 'MESSAGES.NO_TOPICS',
  );

  protected selectTopic(topic: GroupTopic | 'new'): void {
    // A second tap on the ticked row takes the tick away.
    this.ticked.update((ticked) => (ticked === topic ? undefined : topic));
  }

  protected submit(): void {
    const ticked = this.ticked();
    // "new" and no tick at all end alike: no topic, and the search text as the new name.
    const topic = ticked === 'new' ? undefined : ticked;
    void this.close({
      chatRoomId: topic?.chatRoomId,
      newTopicName: topic ? '' : this.searchText(),
      selectedGroup: this.selectedGroup(),
      topic,
      topics: this.search.list.rows(),
      isParticipant: topic?.isParticipant,
    });
  }

  protected cancel(): void {
    void this.close();
  }

  /** A second tap would close the new-chat modal as well. */
  private readonly close = oneAtATime(async (result?: SelectTopicResult) => {
    await this.modals.close(result);
  });

  private fetchGroupTopics({ pageCount, searchKeyword }: PeoplePage): Observable<GroupTopic[]> {
    // Read once for both the request and its reply, so the list looked up in the answer fits the
    // group type that was asked for.
    const isMessageGroup = this.identifier() === ChatIdentifierKey.MESSAGE_GROUP;
    // Cleared at each fetch, so that an old refusal does not hide the results of the next search.
    this.errorMessage.set('');
    // With the identifier of a message group the id is read from the group's row, otherwise from
    // the patient's. A search of blanks alone is sent as no search.
    const request = this.client.getGroupTopics({
      data: {
        id: Number(this.selectedGroup()[this.identifier()]),
        filter: {
          groupType: isMessageGroup ? 'mg' : 'pdg',
          search: searchKeyword.trim() || undefined,
        },
        pagination: { page: pageCount + 1, limit: usersPerPage },
        admissionId: this.admissionId(),
      },
    });
    return request.pipe(
      map(({ success, status, data }) => {
        // Only an explicit false is a refusal; a reply without `success` is read as usual. The
        // refusal does not fail the stream, so the list may count the page as loaded, and
        // `showNewTopic` has to look at the error as well.
        if (success === false)
          this.errorMessage.set(status?.message || 'ERROR_MESSAGES.SOMETHING_WENT_WRONG');
        const topics = isMessageGroup ? data?.messageGroupTopics : data?.patientGroupTopics;
        return readRows(topics, (topic) => withTexts(topic, 'subject'));
      }),
    );
  }
}
