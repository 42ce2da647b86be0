import { Injectable, computed, inject, signal } from '@angular/core';
import { LostMembership } from '../../core/inbox/lost-membership';
import { SharedService } from '../../core/state/shared-service';
import { Failures } from '../../core/ui/failures';
import type { OutOfOfficeInfo } from '../../core/state/user-data';
import type { ChatRoomUsers, RoomPatient } from '../chat-records';
import { RoomDrafts } from '../composer/room-drafts';
import { Room } from '../page/room';
import { hasPatientRole, usersList } from './member-lists';
import { RoomUsersClient } from './room-users-client';

export interface AddedMember {
  userid: number | string;
  roomid: number;
  name: string;
}

/** Who is in the room, and what follows from that. */
@Injectable()
export class RoomMembers {
  private readonly client = inject(RoomUsersClient);
  private readonly failure = inject(Failures);
  private readonly lostMembership = inject(LostMembership);
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);

  private readonly lists = signal(usersList({}));
  private readonly hasAnswer = signal(false);
  private requests = 0;
  private shownRequest = 0;
  /** The user has been removed, and told so. Several events tell of that, and each fetches the lists. */
  private isToldOfRemoval = false;

  /** Until then the lists are empty, which says nothing about the room. */
  readonly isLoaded = this.hasAnswer.asReadonly();

  readonly allParticipants = computed(() => this.lists().allParticipants);
  readonly chatParticipants = computed(() => this.lists().chatParticipants);
  readonly roleParticipants = computed(() => this.lists().roleParticipants);
  readonly roomUsers = computed(() => this.lists().roomUsers);
  readonly deletedUsers = computed(() => this.lists().deletedUsers);
  readonly patientId = computed(() => this.lists().patientId);
  readonly chatWithUserType = computed(() => this.lists().chatWithUserType);
  readonly isVirtualUserExist = computed(() => this.lists().isVirtualUserExist);
  readonly clinicianName = computed(() => {
    const { displayName } = this.room;
    const hasLeft = this.deletedUsers().some((user) => user.displayName === displayName);
    return (!hasLeft && displayName) || this.lists().clinicianName;
  });
  readonly mentionUsers = computed(() =>
    this.roomUsers().filter((user) => Number(user.userId) !== this.room.currentUser),
  );

  readonly patientData = computed<RoomPatient | undefined>(() => {
    const member = this.roomUsers().find(hasPatientRole);
    return this.room.chatRoomPatientData() ?? (member && { ...member });
  });
  private readonly siteId = computed(() => Number(this.patientData()?.siteId) || 0);
  /** The sites whose people may be invited: a message group's, else the patient's. */
  readonly patientSiteId = computed<readonly number[]>(() => {
    if (this.room.isMsgGrp()) return [...new Set(this.room.msgGrpSites().map(Number))];
    return this.siteId() ? [this.siteId()] : [];
  });
  readonly forwardSiteParams = computed(() => ({
    siteId: this.siteId(),
    isDisabledSite: this.siteId() !== 0,
  }));

  readonly userListComponentProps = computed(() => ({
    users: [...this.roomUsers(), ...this.deletedUsers()].sort((a, b) =>
      a.displayName.localeCompare(b.displayName),
    ),
    roomId: this.room.roomId,
    chatParticipants: [...this.chatParticipants()],
    roleParticipants: [...this.roleParticipants()],
  }));

  constructor() {
    // Who can't open the chat gets no box, and yet is told of her draft.
    inject(RoomDrafts);
  }

  getOooInfo(userId: number | string): OutOfOfficeInfo | undefined {
    const isUser = (row: { userId: number | string }) => Number(row.userId) === Number(userId);
    return this.allParticipants().find(isUser)?.oooInfo ?? undefined;
  }

  /** For what is done with the lists right after the room has opened. Tells the user of a failure. */
  async areKnown(): Promise<boolean> {
    if (!this.isLoaded()) await this.fetchRoomUsers();
    return this.isLoaded();
  }

  /** Whether the user has been removed. She is told so, with what she had written. */
  async isOut(): Promise<boolean> {
    await this.fetchRoomUsers(undefined, { showLoader: false });
    return this.isToldOfRemoval;
  }

  /**
   * Resolves to who is new in the room, or to nothing after a failure, of which the user is told. Also
   * after the page has gone: newcomers still have to be told.
   */
  async fetchRoomUsers(
    selectionOption?: 'forward' | 'inviteSuccess',
    { showLoader = true } = {},
  ): Promise<{ added: AddedMember[] } | undefined> {
    const request = ++this.requests;
    const before = new Set(this.roomUsers().map((user) => Number(user.userId)));
    const isForward = selectionOption === 'forward';
    const users = this.client.fetch(this.room.roomId, isForward, showLoader);
    const answer = await this.failure.answerOf(users);
    if (!answer) return undefined;
    if (!answer.data) {
      this.failure.show();
      return undefined;
    }
    if (request > this.shownRequest) {
      this.shownRequest = request;
      this.show(answer.data);
    }
    const added = this.roomUsers()
      .filter((user) => !before.has(Number(user.userId)))
      .map((user) => ({ userid: user.userId, roomid: this.room.roomId, name: user.displayName }));
    return { added };
  }

  private show(answer: ChatRoomUsers): void {
    const { room } = this;
    this.lists.set(usersList(answer));
    this.hasAnswer.set(true);
    room.setMemberCount(this.roomUsers().length);
    if (!room.isInView) return;
    const isMember = this.roomUsers().some((user) => Number(user.userId) === room.currentUser);
    const isOut = !isMember && !room.isArchivedMessage;
    if (isOut && !this.isToldOfRemoval) {
      void this.lostMembership.notPartOfChatRedirect(room.roomId);
    }
    this.isToldOfRemoval = isOut;
    this.shared.chatUsersListUpdated.next(this.userListComponentProps());
  }
}
