/*
 * Lists a room's participants by name and by role, and lets them be removed or restored. The lists
 * live in models, which start with what the opener passes in and are replaced whenever
 * SharedService pushes new ones. An action first awaits ParticipantChanges and edits the models
 * only if that reports success. The role groups are computed from the same models, so they follow
 * each edit by themselves. On the way back the current lists are handed over as the modal closes.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, model, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  chevronForward,
  informationCircleOutline,
  personAddOutline,
  personRemoveOutline,
} from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { Privileges } from '../../core/constants/privileges';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import type { ChatParticipant, ChatRoleParticipant } from '../chat-records';
import { isRemoved } from '../members/member-lists';
import { ParticipantChanges } from './participant-changes';
import { ParticipantChip } from './participant-chip';

type Users = readonly ChatParticipant[];
type Roles = readonly ChatRoleParticipant[];

/** Who is in a room, by name and by role, and the ways to remove them and bring them back. */
@Component({
  selector: 'app-chatroom-users',
  imports: [
    HeaderPlainComponent,
    IonContent,
    IonIcon,
    NgTemplateOutlet,
    ParticipantChip,
    TranslatePipe,
  ],
  providers: [ParticipantChanges],
  templateUrl: './chatroom-users-component.html',
  styleUrl: './chatroom-users-component.scss',
})
export class ChatroomUsersComponent {
  readonly roomId = input.required<number>();
  /** The removed ones too. */
  readonly users = model<Users>([]);
  readonly chatParticipants = model<Users>([]);
  readonly roleParticipants = model<Roles>([]);

  private readonly changes = inject(ParticipantChanges);
  private readonly common = inject(CommonService);
  private readonly modals = inject(Modals);
  private readonly permissions = inject(PermissionService);
  private readonly shared = inject(SharedService);
  private readonly isPatient = inject(TenantSettings).loggedUserIsPatient();

  /**
   * Holds a single id, so opening one user closes the one that was open before.
   */
  private readonly expandedUserId = signal<number | undefined>(undefined);
  /** The two sections by their names, and roles by their ids. */
  protected readonly unfolded = signal<ReadonlySet<string | number>>(new Set(['users', 'roles']));
  protected readonly isRemoved = isRemoved;

  protected readonly isManageParticipantEnabled = computed(() =>
    this.permissions.userHasPermission(Privileges.manageChatRoomParticipants),
  );
  protected readonly roles = computed(() =>
    this.roleParticipants().map((role) => {
      // `includes` compares strictly, hence the conversion: a role with the id '12' finds a user
      // whose `assignedRoles` are [12, 30]. That user also appears under role 30, and removed
      // users stay among the members.
      const members = this.users().filter((user) => user.assignedRoles?.includes(Number(role.id)));
      return { role, members, removed: members.filter(isRemoved) };
    }),
  );

  constructor() {
    addIcons({ chevronForward, informationCircleOutline, personAddOutline, personRemoveOutline });
    this.shared.chatUsersListUpdated.pipe(takeUntilDestroyed()).subscribe((lists) => {
      // The same subject also carries changes without lists, such as a request to refetch. Those
      // would set the models to undefined.
      if (!('users' in lists)) return;
      this.users.set(lists.users as Users);
      this.chatParticipants.set(lists.chatParticipants as Users);
      this.roleParticipants.set(lists.roleParticipants as Roles);
    });
  }

  protected fold(part: string | number): void {
    // The signal compares by reference, so changing the set in place would not update the view.
    const unfolded = new Set(this.unfolded());
    // `delete` returns false if the part was not in the set, which means it was folded and has to
    // be added.
    if (!unfolded.delete(part)) unfolded.add(part);
    this.unfolded.set(unfolded);
  }

  protected isOpen({ userId }: ChatParticipant): boolean {
    return this.expandedUserId() === Number(userId);
  }

  protected clickUser(user: ChatParticipant): void {
    this.expandedUserId.set(this.isOpen(user) ? undefined : Number(user.userId));
  }

  protected mayRemove({ userId }: ChatParticipant): boolean {
    // Ids are compared as numbers, whichever form they come in. Without user data the right side
    // is NaN, which equals nothing, so nobody counts as oneself.
    const isSelf = Number(userId) === Number(this.shared.userData()?.userId);
    // A patient may remove nobody, not even themselves; other users may always remove themselves,
    // and others only with the privilege.
    return !this.isPatient && (isSelf || this.isManageParticipantEnabled());
  }

  protected explain(message: string): void {
    this.common.showToast({ message, color: 'dark', duration: 4000 });
  }

  // The page fetches the lists anew after each change; until then, and if that fails, these hold.

  protected async removeParticipant(user: ChatParticipant): Promise<void> {
    if (!(await this.changes.removeParticipant(this.roomId(), user))) return;
    // The user is dropped from both lists rather than flagged as deleted, and so is missing from
    // the removed ones of a role as well until new lists arrive.
    const without = (users: Users) => users.filter(({ userId }) => userId !== user.userId);
    this.users.update(without);
    this.chatParticipants.update(without);
  }

  protected async removeRole(role: ChatRoleParticipant): Promise<void> {
    if (!(await this.changes.removeRole(this.roomId(), role))) return;
    // Only the role goes from here; its users stay in `users` with their `assignedRoles`
    // unchanged.
    this.roleParticipants.update((roles) => roles.filter(({ id }) => id !== role.id));
  }

  protected async restoreRoleUsers(removed: Users, role?: ChatRoleParticipant): Promise<void> {
    if (!(await this.changes.restoreRoleUsers(this.roomId(), removed, role))) return;
    const isBack = ({ userId }: ChatParticipant) => removed.some((one) => one.userId === userId);
    // Clearing the flag on a copy gives the signal new objects for those who are back, while the
    // others keep theirs. `chatParticipants` is left as it is.
    this.users.update((users) =>
      users.map((user) => (isBack(user) ? { ...user, deleted: AppConstants.configFalse } : user)),
    );
  }

  protected goBack(): void {
    // The opener gets `users` under the name `allParticipants`, with the edits made here, so it
    // need not wait for a fetch to show them.
    const lists = {
      allParticipants: this.users(),
      roleParticipants: this.roleParticipants(),
      chatParticipants: this.chatParticipants(),
    };
    void this.modals.close(lists, 'chatroom-users');
  }
}
