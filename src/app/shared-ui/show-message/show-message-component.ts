/*
 * Works out why a list shows nothing and renders one paragraph for it, with a second one about
 * chats for patients. The reason depends on whether loading failed and on what was searched for,
 * and follows the input and the user. With null or undefined as data it renders nothing.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import type { DataListExtraData } from '../data-list/data-list-extra-data';

/** Says why a list is empty. */
@Component({
  selector: 'app-show-message',
  template: `
    @if (messageData(); as list) {
      <div role="status">
        <img src="assets/images/no-{{ list.type }}.png" alt="" width="160" height="120" />
        @for (text of message(); track text) {
          <p>{{ text }}</p>
        }
      </div>
    }
  `,
  styleUrl: './show-message-component.scss',
})
export class ShowMessageComponent {
  readonly messageData = input<DataListExtraData | null | undefined>({});

  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);

  protected readonly message = computed(() => {
    const { type, search, isFailed } = this.messageData() ?? {};
    // Failure comes first: a list that was not loaded cannot say that a search found nothing.
    const reason = isFailed
      ? this.texts.translate('MESSAGES.LIST_NOT_LOADED')
      : this.nothingFound(type, search?.text, search?.date);
    return this.settings.loggedUserIsPatient()
      ? [reason, this.texts.translate('MESSAGES.NO_LIST_DATA_START_CHAT', { type })]
      : [reason];
  });

  /**
   * The defaults turn missing values into empty strings, and both mean that nothing was searched
   * for.
   */
  private nothingFound(listType = '', searchText = '', searchDate = ''): string {
    // Has to come before the single checks, or a search by text and date would name the text only.
    if (searchText && searchDate) {
      return this.texts.translate('MESSAGES.NO_LIST_DATA_SEARCH_CRITIRIA', {
        searchText,
        searchDate,
      });
    }
    if (searchText) return this.texts.translate('MESSAGES.NO_LIST_DATA_SEARCH', { searchText });
    if (searchDate) {
      return this.texts.translate('MESSAGES.NO_LIST_DATA_SEARCH_DATE', { searchDate });
    }
    return this.texts.translate('MESSAGES.NO_LIST_DATA', { listType });
  }
}
