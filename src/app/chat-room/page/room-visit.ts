import { DestroyRef, Injectable, effect, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, merge } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { NavController } from '../../core/ui/nav-controller';
import { RoomChannel } from '../channel/room-channel';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { FirstRows } from './first-rows';
import { Room } from './room';
import { RoomSwitches } from './room-switches';
import { RoomThread } from './room-thread';

/**
 * When the page is in its room: while it is the one in view and the app is in front. Every join is
 * followed by a refresh, which brings what was written while it was out.
 */
@Injectable()
export class RoomVisit {
  private readonly activity = inject(ActivityService);
  private readonly channel = inject(RoomChannel);
  private readonly firstRows = inject(FirstRows);
  private readonly history = inject(RoomHistory);
  private readonly members = inject(RoomMembers);
  private readonly navCtrl = inject(NavController);
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);
  private readonly switches = inject(RoomSwitches);
  private readonly thread = inject(RoomThread);

  private readonly session = this.shared.endedSessions;
  private readonly failed = signal(false);
  /** Only for guests, who have no inbox to go back to. */
  readonly hasFailed = this.failed.asReadonly();

  private isOnTop = false;
  private refreshesAfterFirstPage = false;

  constructor() {
    const { channel, firstRows, history, room, shared } = this;
    merge(channel.joined$, channel.refused$).subscribe(() => this.refresh());
    history.failed$.subscribe((isRefused) => void this.takeFailure(isRefused));
    history.loaded$.subscribe(() => this.failed.set(false));
    firstRows.drawn$.subscribe(() => room.markAsRead());
    const refreshed$ = history.loaded$.pipe(
      filter(({ isEarlierPage }) => !isEarlierPage && firstRows.areDrawn()),
    );
    merge(firstRows.drawn$, refreshed$).subscribe(() => {
      if (!room.isBroadcast()) this.refreshMembers();
      if (this.refreshesAfterFirstPage) this.refresh();
    });

    merge(
      channel.participantsChanged$,
      // Nothing else may tell whoever has lost her patient, or left the site, that she is out.
      channel.queueChanged$.pipe(filter(({ state }) => state === 'notSent')),
      shared.chatUsersListUpdated.pipe(filter((change) => 'refetch' in change)),
      shared.chatroomUserCountUpdated.pipe(filter(({ chatRoomId }) => chatRoomId === room.roomId)),
    )
      .pipe(
        filter(() => this.isOnTop),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.refreshMembers());

    shared.appMinimized.pipe(filter(Boolean), takeUntilDestroyed()).subscribe(() => this.stepOut());
    inject(SessionTimeout)
      .resumed.pipe(takeUntilDestroyed())
      .subscribe(() => this.stepIn());
    shared.outdated
      .pipe(
        filter(() => this.isOnTop),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.refresh());
    effect(() => this.shareSites());
    inject(DestroyRef).onDestroy(() => this.leave());

    // Ahead of the page's entrance, so that the rows come in with it.
    room.isInView = true;
    history.fetchChatMessages();
  }

  enter(): void {
    this.isOnTop = true;
    this.shared.roomID.set(this.room.roomId);
    this.shared.disableSideMenu.set(this.switches.isGuest);
    this.shareSites();
    this.stepIn();
  }

  retry(): void {
    this.failed.set(false);
    this.history.fetchChatMessages();
  }

  leave(): void {
    if (!this.isOnTop) return;
    this.isOnTop = false;
    this.stepOut();
    if (this.hasSignedOut()) return;
    const { roomId } = this.room;
    if (this.shared.roomID() === roomId) this.shared.roomID.set(undefined);
    this.thread.settle();
    this.activity.trackActivity({
      type: ActivityNames.messaging,
      name: ActivityNames.endChatSession,
      des: { data: { chatroomId: roomId }, desConstant: ActivityNames.endChatSessionDes },
      linkageId: roomId,
    });
  }

  private stepIn(): void {
    if (!this.isOnTop || this.hasSignedOut()) return;
    const isBack = !this.room.isInView;
    this.room.isInView = true;
    this.channel.initSocketEvents(this.room.roomId, AppConstants.eventSourceComponent.chatPage);
    // Without a socket there is no join to wait for, but the history may be within reach.
    if (isBack && !this.socket.status) this.refresh();
  }

  private stepOut(): void {
    this.room.isInView = false;
    this.channel.leaveChatRoom();
  }

  /** The first page is not asked for twice: it shows sooner, and the refresh follows it. */
  private refresh(): void {
    const { firstRows, history } = this;
    const isBeingDrawn = !!history.chatMessages() && !firstRows.areDrawn();
    this.refreshesAfterFirstPage = history.isFirstPageAwaited || isBeingDrawn;
    if (!this.refreshesAfterFirstPage) history.refresh();
  }

  /** The busy overlay would lie over rows that are being read, or a draft that is being typed. */
  private refreshMembers(): void {
    void this.members.fetchRoomUsers(undefined, { showLoader: false });
  }

  /** People are invited from the sites of the room in view. */
  private shareSites(): void {
    const siteIds = this.members.patientSiteId();
    if (!this.isOnTop) return;
    this.shared.tempPatientSiteId.set(siteIds);
    this.shared.disableSiteFilter.set(siteIds.length > 0);
  }

  /** Somebody may have removed the user while she had no network. */
  private async takeFailure(isRefused: boolean): Promise<void> {
    if (isRefused && (await this.members.isOut())) return;
    if (this.switches.isGuest) this.failed.set(true);
    else this.goToInbox();
  }

  private goToInbox(): void {
    if (!this.room.isInView || this.hasSignedOut()) return;
    const { activeMessages, archivedMessage } = RoutePaths;
    void this.navCtrl.navigateBack(this.room.isArchivedMessage ? archivedMessage : activeMessages, {
      replaceUrl: true,
    });
  }

  private hasSignedOut(): boolean {
    return this.session !== this.shared.endedSessions;
  }
}
