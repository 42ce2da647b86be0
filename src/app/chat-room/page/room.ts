import { Injectable, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent, isTrueValue } from '../../core/helpers/blank';
import { SharedService } from '../../core/state/shared-service';
import { MessageCenterService } from '../../message-center';
import type { RoomPatient, RoomRecord } from '../chat-records';
import { getPatientData, isGeneralMessageOrGroup, titleWithCount } from './room-rules';

const { general, broadcast, masked } = AppConstants.messageListTypes;

/** The one room of a chat page: which it is, and what the server says about it. */
@Injectable()
export class Room {
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly route = inject(ActivatedRoute).snapshot;

  readonly roomId = Number(this.route.paramMap.get('chatRoomId'));
  /** The inbox list that the room was opened from. */
  readonly chatPageType: string =
    this.route.pathFromRoot.findLast((route) => route.params['type'])?.params['type'] ??
    AppConstants.messageTypes.active;
  readonly isArchivedMessage = this.chatPageType === AppConstants.messageTypes.archived;
  readonly currentUser = Number(inject(SharedService).userData()?.userId);
  /** Who is on the other side, as the inbox names them. */
  readonly displayName = this.route.queryParamMap.get('displayName') ?? '';

  /** Something has changed that the inbox shows. */
  isChatUpdated = false;
  /** Neither beneath another page nor in an app that is in the background. */
  isInView = false;

  private readonly record = signal<RoomRecord | undefined>(undefined);
  private readonly patient = signal<RoomPatient | undefined>(undefined);
  private readonly memberCount = signal<number | undefined>(undefined);

  /** Unset until the first page of the history has come. */
  readonly selectedMessageData = this.record.asReadonly();
  readonly chatRoomPatientData = this.patient.asReadonly();

  readonly messageType = computed(() => Number(this.record()?.messageType));
  readonly groupSubject = computed(() => this.record()?.subject ?? '');
  readonly createdUser = computed(() => Number(this.record()?.createdBy));
  readonly baseId = computed(() => Number(this.record()?.baseId ?? 0));
  readonly messageGroupId = computed(() => this.record()?.messageGroupId);
  readonly enableApplessMode = computed(() => isTrueValue(this.record()?.appLessMode));

  readonly isBroadcast = computed(() => this.isOfKind(broadcast));
  readonly isMasked = computed(() => this.isOfKind(masked));
  readonly isGeneralMessageOrGroup = computed(() => isGeneralMessageOrGroup(this.record()));
  readonly isMaskedChild = computed(() => this.baseId() !== 0);
  /** It went to many, who must not learn of each other. Each answer has a room of its own. */
  readonly isOneWay = computed(
    () => this.isBroadcast() || (this.isMasked() && !this.isMaskedChild()),
  );
  readonly isPdg = computed(() => Number(this.record()?.isPdg) === 1);
  /** Unlike a chat of staff in which a message is tagged to a patient. */
  readonly isWithPatient = computed(
    () => this.isOfKind(general) && isPresent(this.record()?.patient_data?.[0]),
  );
  readonly msgGrpSites = computed(() =>
    this.isPdg() ? [] : (this.record()?.messageGroupSites ?? '').split(',').filter(Boolean),
  );
  readonly isMsgGrp = computed(() => this.msgGrpSites().length > 0);
  readonly canReplyForMaskedMessage = computed(
    () => this.isMasked() && !this.isMaskedChild() && this.createdUser() !== this.currentUser,
  );
  /** Also where a notification or a link leads into it past the archive. */
  readonly isArchived = computed(
    () => this.isArchivedMessage || isTrueValue(this.record()?.archived),
  );
  /** Elsewhere no composer could take the quote. */
  readonly takesReplies = computed(
    () => !this.isArchived() && !this.isBroadcast() && !this.canReplyForMaskedMessage(),
  );
  readonly showFooterButtons = computed(
    () => !this.isArchivedMessage && this.isGeneralMessageOrGroup() && !this.isMaskedChild(),
  );

  readonly title = computed(() => {
    const title = this.record()?.title ?? '';
    const count = this.memberCount();
    const hasOwnName = this.isPdg() || this.isMsgGrp() || this.isMaskedChild() || this.isOneWay();
    return hasOwnName || count === undefined ? title : titleWithCount(title, count);
  });

  takeRecord(record: RoomRecord): void {
    this.record.set(record);
    this.patient.set(getPatientData(record));
  }

  /** For what the user has just changed at the server, such as the subject. */
  updateRecord(change: Partial<RoomRecord>): void {
    this.record.update((record) => record && { ...record, ...change });
  }

  setPatient(patient: RoomPatient | undefined): void {
    this.patient.set(patient);
  }

  setMemberCount(count: number): void {
    this.memberCount.set(count);
  }

  markAsRead(): void {
    if (!this.isInView) return;
    this.messageCenterService
      .updateDeliveryOrReadStatus(this.roomId)
      // The next request or join marks it again.
      .subscribe({ error: () => undefined });
  }

  private isOfKind(...kinds: string[]): boolean {
    return kinds.includes(String(this.messageType()));
  }
}
