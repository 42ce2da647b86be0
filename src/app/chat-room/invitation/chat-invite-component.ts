/*
 * Offers candidates to invite and passes the chosen ones to the server. The active tab decides
 * where rows come from: fetchUsers serves the paged search for staff and patients, and whole lists
 * for roles and contacts. Ticks gather in one signal that segmentChanged empties, so an invitation
 * holds candidates of a single tab. done asks for confirmation, posts through InvitationClient,
 * closes the modal and only then hands the result to the invited callback. The client and
 * RoleStaff are provided here, so each modal has its own.
 */
import { Component, DestroyRef, OnInit, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, remove } from 'ionicons/icons';
import { Observable, map, of, tap } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { UserSearch } from '../../core/people/user-search';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Modals } from '../../core/ui/modals';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { PeoplePage, PeopleSearch, PeopleSearchComponent } from '../../message-center';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { Page } from '../../shared-ui/paged-list/paged-list';
import { SegmentBarComponent, segment } from '../../shared-ui/segment-bar/segment-bar-component';
import { SkeletonLoaderComponent } from '../../shared-ui/skeleton-loader/skeleton-loader-component';
import type { ChatParticipant } from '../chat-records';
import { Candidate, InviteTab, userCandidate } from './candidates';
import { InvitationClient } from './invitation-client';
import type { InvitationResult } from './invitation.records';
import { RoleStaff } from './role-staff';

/**
 * Asked when the tenant shows the chat history to new participants; fromNowOn is used otherwise.
 * The people and roles keys must exist in both, as done picks one from either.
 */
const withHistory = {
  people: 'MESSAGES.GOING_TO_INVITE_SELECTED_IN_CHAT',
  roles: 'MESSAGES.GOING_TO_INVITE_SELECTED_ROLES_IN_CHAT',
};
const fromNowOn = {
  people: 'MESSAGES.GOING_TO_INVITE_FROM_NOW_ON',
  roles: 'MESSAGES.GOING_TO_INVITE_ROLES_FROM_NOW_ON',
};

/** Lets the user bring colleagues, whole roles, a patient or the patient's contacts into a room. */
@Component({
  selector: 'app-invite',
  imports: [
    HeaderPlainComponent,
    IonIcon,
    PeopleSearchComponent,
    SegmentBarComponent,
    SkeletonLoaderComponent,
    TranslatePipe,
  ],
  providers: [InvitationClient, RoleStaff],
  templateUrl: './chat-invite-component.html',
  styleUrl: './chat-invite-component.scss',
})
export class ChatInviteComponent implements OnInit {
  readonly chatRoomId = input.required<number>();
  readonly messageGroupId = input(0);
  readonly patientId = input(0);
  readonly roomUsers = input<readonly ChatParticipant[]>([]);
  /** Called also if the answer comes when the modal has gone with its page. */
  readonly invited = input.required<(result: InvitationResult) => unknown>();

  private readonly client = inject(InvitationClient);
  private readonly questions = inject(Questions);
  private readonly destroyRef = inject(DestroyRef);
  private readonly modals = inject(Modals);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly users = inject(UserSearch);
  /**
   * Stays above isSiteFilterDisabled, because field initialisers run from top to bottom and that
   * one already reads it.
   */
  private readonly shared = inject(SharedService);
  private readonly showPatientsTab = inject(PermissionService).userHasPermission(
    Privileges.invitePatientsToChatroom,
  );
  protected readonly roleStaff = inject(RoleStaff);

  /** In the room of a patient or a group, only the people of their sites are offered. */
  protected readonly isSiteFilterDisabled = this.shared.disableSiteFilter();
  protected readonly activeTab = signal<InviteTab>('staff');
  protected readonly roleFilter = signal('');
  /** They stay ticked when a search hides them. */
  protected readonly ticked = signal<readonly Candidate[]>([]);
  /**
   * Filled once by ngOnInit without those already in the room. While it is empty, the contacts tab
   * is not offered.
   */
  private readonly contacts = signal<readonly Candidate[]>([]);
  private backupGroupsList?: readonly Candidate[];

  protected readonly search = new PeopleSearch<Candidate>({
    fetchPage: (page) => this.fetchUsers(page),
    idOf: ({ id }) => id,
    activityDescription: ActivityNames.inviteSearchUserDes,
  });

  protected readonly tabs = computed(() => [
    segment('groups', 'GENERAL.STAFF_ROLES'),
    segment('staff', 'GENERAL.STAFF'),
    ...(this.showPatientsTab ? [segment('patients', 'GENERAL.PATIENT')] : []),
    ...(this.contacts().length ? [segment('associateContacts', 'GENERAL.ASSOCIATE_CONTACTS')] : []),
  ]);
  /**
   * Roles and contacts arrive as whole lists, so there is nothing for the server to search on
   * those tabs.
   */
  protected readonly isSearchable = computed(() =>
    ['staff', 'patients'].includes(this.activeTab()),
  );
  /**
   * Narrows only the rows loaded so far, ignoring case: "nur" keeps "Nurse". An empty filter keeps
   * them all, since every string includes the empty one.
   */
  protected readonly usersList = computed(() => {
    const wanted = this.roleFilter().toLowerCase();
    return this.search.list.rows().filter(({ name }) => name.toLowerCase().includes(wanted));
  });

  constructor() {
    addIcons({ add, remove });
  }

  /**
   * Inputs can be read here but not yet in the constructor, where a required one would throw.
   * Contacts are loaded only for a room with a patient whose tenant uses the alternate contact
   * workflow.
   */
  ngOnInit(): void {
    if (this.isSiteFilterDisabled) this.search.presetSites(this.shared.tempPatientSiteId());
    const workflow = this.settings.getConfigValue(ConfigKeys.defaultPatientsWorkflow);
    if (!this.patientId() || workflow !== AppConstants.workflowAlternateContact) return;
    // Ids may be strings on one side and numbers on the other, so both go through Number: "12" and
    // 12 count as the same person.
    const present = new Set(this.roomUsers().map(({ userId }) => Number(userId)));
    this.client
      .getAssociateContacts(this.patientId())
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (all) => this.contacts.set(all.filter(({ id }) => !present.has(Number(id)))),
        // The user was told, and the tab stays hidden.
        error: () => undefined,
      });
  }

  /**
   * The tab is set before the search restarts, because fetchUsers reads activeTab to choose its
   * source. The ticks, the role filter, the unfolded staff and the kept roles belong to the tab
   * that was left, so they go first.
   */
  protected segmentChanged(tab: string): void {
    this.activeTab.set(tab as InviteTab);
    this.backupGroupsList = undefined;
    this.roleFilter.set('');
    this.roleStaff.reset();
    this.clearAll();
    this.search.restart();
  }

  protected expand(role: Candidate): void {
    this.roleStaff.expand(role.id, this.search.siteIds() ?? []);
  }

  protected isTicked({ id }: Candidate): boolean {
    return this.ticked().some((one) => one.id === id);
  }

  /**
   * Works by id, not by object, so a row that was fetched again still counts as ticked. With 3 and
   * 5 ticked, toggling 5 leaves 3, and toggling 7 gives 3, 5, 7.
   */
  protected toggle(row: Candidate): void {
    this.ticked.update((ticked) =>
      this.isTicked(row) ? ticked.filter(({ id }) => id !== row.id) : [...ticked, row],
    );
  }

  protected clearAll(): void {
    this.ticked.set([]);
  }

  /**
   * Does nothing for an empty choice, which the client relies on when it names the first chosen
   * patient. A refused question or a failed request leaves the modal open with its ticks.
   */
  protected async done(chosen: readonly Candidate[]): Promise<void> {
    if (chosen.length === 0) return;
    const tab = this.activeTab();
    const isOfRoles = tab === 'groups';
    // Three people read as "Ann, Bob, and Cy", while two roles read as "Nurse or Doctor".
    const names = new Intl.ListFormat('en', { type: isOfRoles ? 'disjunction' : 'conjunction' });
    const question = this.settings.isEnableConfig(ConfigKeys.showChatHistoryToNewParticipant)
      ? withHistory
      : fromNowOn;
    const isSure = await this.questions.ask({
      message: isOfRoles ? question.roles : question.people,
      params: { names: names.format(chosen.map(({ label }) => label)) },
      deed: 'BUTTONS.INVITE',
    });
    if (!isSure) return;
    const room = { chatroomId: this.chatRoomId(), msgGrpId: this.messageGroupId() };
    const result = await this.client.inviteUsers({ ...room, tab, chosen });
    // The client has already told the user about the failure, so no second message is needed here.
    if (!result) return;
    await this.modals.close(undefined, 'chat-invite');
    // The first call reads the input signal, the second calls the function it holds.
    this.invited()(result);
  }

  protected cancel(): void {
    void this.modals.close(undefined, 'chat-invite');
  }

  /**
   * Runs for each page the search wants. Whole lists are marked as last, so no further page is
   * asked for; staff and patient pages leave isLast out.
   */
  private fetchUsers(page: PeoplePage): Observable<Page<Candidate>> {
    const whole = (rows: readonly Candidate[]) => ({ rows, isLast: true });
    const tab = this.activeTab();
    if (tab === 'associateContacts') return of(whole(this.contacts()));
    if (tab === 'groups') {
      // Roles are the same at every site.
      if (this.backupGroupsList) return of(whole(this.backupGroupsList));
      // The roles are kept as they came, before being wrapped as a page, so a restart on the same
      // tab reuses them.
      return this.client.getRoles().pipe(
        tap((roles) => (this.backupGroupsList = roles)),
        map(whole),
      );
    }
    // Only the staff tab sets excludeRoleId. The signed-in user is left out on both tabs, as
    // nobody invites themselves.
    return this.users
      .fetchUsers(
        {
          ...page,
          excludeRoleId: tab === 'staff',
          excludeLogginedUser: this.shared.userData()?.userId,
        },
        false,
      )
      .pipe(map((rows) => ({ rows: rows.map((row) => userCandidate(this.texts, row)) })));
  }
}
