/*
 * Shows a searchable list of colleagues, asks for confirmation of the one tapped and closes with
 * that person's id and name. `PeopleSearch` holds the rows and calls back for pages, which come
 * from `UserSearch`. The caller's site is preset when the component starts, and the same
 * parameters decide whether the user may change it.
 */
import { Component, OnInit, inject, input } from '@angular/core';
import { switchMap, timer } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { escapeHtml } from '../../core/helpers/escape-html';
import { UserRow } from '../../core/people/user-row';
import { UserSearch } from '../../core/people/user-search';
import { Modals } from '../../core/ui/modals';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { PeopleSearch } from '../people-search/people-search';
import { PeopleSearchComponent } from '../people-search/people-search-component';

export interface ForwardSiteParams {
  /** The site of the thread's patient; 0 for none. */
  siteId: number | string;
  /**
   * Locks the choice of sites in the search; the forwarding flow sets it whenever the thread has a
   * site.
   */
  isDisabledSite: boolean;
}

export interface ForwardRecipient {
  toId: number | string;
  /** The recipient's name. */
  fromUser: string;
}

/** A list that is flung to its end asks for one page, not for all of them. */
const nextPageDelayMs = 1500;

/** Picks the colleague to whom a thread goes. Its modal closes with a `ForwardRecipient`. */
@Component({
  selector: 'app-forward',
  imports: [HeaderPlainComponent, PeopleSearchComponent],
  template: `
    <app-header-plain headerTitle="TITLES.FORWARD" (close)="cancel()" />
    <app-people-search
      emptyText="MESSAGES.NO_USERS_AVAILABLE"
      [search]="search"
      [sitesLocked]="!!passSiteParams()?.isDisabledSite"
    >
      @for (user of search.list.rows(); track user.userId) {
        <button type="button" id="choose-user" (click)="chooseUser(user)">
          <span>
            {{ user.displayname }}
            @if (user.naTags) {
              &nbsp;({{ user.naTagNames }})
            }
            <span class="role">[{{ user.role }}]</span>
          </span>
        </button>
      }
    </app-people-search>
  `,
  styleUrl: './forwarding.scss',
})
export class ForwardComponent implements OnInit {
  readonly passSiteParams = input<ForwardSiteParams>();

  private readonly questions = inject(Questions);
  private readonly modals = inject(Modals);
  private readonly texts = inject(TextService);
  private readonly users = inject(UserSearch);

  protected readonly search = new PeopleSearch({
    // Page 0 is asked for without a wait, later ones after 1.5 seconds. If the list unsubscribes
    // during the wait, that request is not sent at all.
    fetchPage: (page) =>
      timer(page.pageCount ? nextPageDelayMs : 0).pipe(
        switchMap(() => this.users.fetchUsers(page)),
      ),
    activityDescription: ActivityNames.searchUserDes,
  });

  ngOnInit(): void {
    // Inputs are not set yet while the fields are initialised, hence here. No parameters give NaN
    // and no site gives 0, and both leave the sites alone; '12' presets [12].
    const siteId = Number(this.passSiteParams()?.siteId);
    if (siteId) this.search.presetSites([siteId]);
  }

  protected async chooseUser({ userId, displayname }: UserRow): Promise<void> {
    const question = this.texts.translate('MESSAGES.FORWARDING_THIS_THREAD_MESSAGE_TO');
    // The name is escaped so that a character such as `<` in it is shown as text and not read as
    // markup.
    const isSure = await this.questions.ask({
      message: `${question} ${escapeHtml(displayname)}`,
      deed: 'BUTTONS.FORWARD',
    });
    const recipient: ForwardRecipient = { toId: userId, fromUser: displayname };
    // After a "no" the modal stays open, so that another colleague can be picked.
    if (isSure) await this.modals.close(recipient);
  }

  protected cancel(): void {
    void this.modals.close();
  }
}
