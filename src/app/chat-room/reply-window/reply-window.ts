import { Injectable, computed, effect, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { SessionService } from '../../core/session/session-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Questions } from '../../core/ui/questions';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';
import {
  ReplyRules,
  clinicianInTitle,
  delayUntil,
  nextBranchBoundary,
  replyState,
  windowEnd,
} from './reply-rules';

const { configFalse, configTrue } = AppConstants;

/** Whether a patient may write in the room now, and whether she is first asked if it is urgent. */
@Injectable()
export class ReplyWindow {
  private readonly activity = inject(ActivityService);
  private readonly history = inject(RoomHistory);
  private readonly members = inject(RoomMembers);
  private readonly outgoing = inject(OutgoingPush);
  private readonly questions = inject(Questions);
  private readonly room = inject(Room);
  private readonly session = inject(SessionService);
  private readonly settings = inject(TenantSettings);
  private readonly switches = inject(RoomSwitches);

  private readonly openedAt = Date.now();
  private readonly now = signal(this.openedAt);
  private readonly branchHours = signal(this.outgoing.checkBranchHours(false));
  private readonly isChatHours = signal(this.outgoing.checkBranchHours(true).isWorkingHours);
  /** Unset until the urgency question is answered. */
  private readonly answer = signal<number | undefined>(undefined);
  /** The last message that went out without an alert, by its sender's own id. */
  private unheard?: string;

  private readonly isLimited = computed(
    () => this.switches.isPatient && this.room.isGeneralMessageOrGroup(),
  );
  private readonly rules = computed<ReplyRules>(() => ({
    messageReplyTimeout: this.settings.getConfigValue(ConfigKeys.messageReplyTimeout),
    isRestrictToBranchHour: this.switches.isRestrictToBranchHour(),
    asksUrgency:
      this.switches.isEnableDoubleVerification() &&
      this.settings.getSiteConfigValue(ConfigKeys.workingHour) === configTrue,
  }));
  private readonly newestMessageAt = computed(() => {
    const sent = this.room.sent();
    return sent ? sent * 1000 : this.openedAt;
  });
  private readonly state = computed(() =>
    this.isLimited()
      ? replyState(
          this.rules(),
          this.newestMessageAt(),
          this.now(),
          this.branchHours().isWorkingHours,
        )
      : 'open',
  );

  readonly isEnabledDoNotReplySection = computed(
    () =>
      this.state() === 'closed' &&
      !(Number(this.history.getLastMessage()?.baseId) || this.room.baseId()) &&
      !this.room.isArchivedMessage &&
      !this.session.applessMessagingFlow(),
  );
  readonly isShowDoubleVerification = computed(
    () => this.state() === 'askUrgency' && this.answer() === undefined,
  );
  readonly isUrgencyAnswered = computed(() => this.answer() !== undefined);
  /** 1 when the patient has said that it can wait: staff then get an e-mail in place of a push. */
  readonly showDoubleVerificationStatus = computed(() => this.answer() ?? Number(configFalse));
  readonly isChatHasClose = computed(
    () => this.isLimited() && this.members.isLoaded() && this.members.roomUsers().length <= 1,
  );
  /** Some clinics alert staff to what patients write only within the chat's hours. */
  readonly alertsNobody = computed(() => this.isLimited() && !this.isChatHours());
  readonly clinicianName = computed(
    () => this.members.clinicianName() || clinicianInTitle(this.room.title()),
  );

  constructor() {
    // Timers stand still while a phone sleeps; its return to the room brings a fresh page.
    this.history.loaded$.subscribe(() => this.readClock());
    inject(SharedService)
      .configValuesUpdated.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.answer.set(undefined);
        this.readClock();
      });

    effect((onCleanup) => {
      const next = this.nextChange();
      if (next === Infinity) return;
      const timer = setTimeout(() => this.readClock(), delayUntil(next, Date.now()));
      onCleanup(() => clearTimeout(timer));
    });
  }

  setDoubleVerificationStatus(status: typeof configFalse | typeof configTrue): void {
    this.answer.set(Number(status));
    this.activity.trackActivity({
      type: ActivityNames.doubleVerification,
      name: ActivityNames.messaging,
      des: ActivityNames.doubleVerificationDes,
    });
  }

  noteSent(uniqueId?: string): void {
    if (this.showDoubleVerificationStatus()) this.unheard = uniqueId;
  }

  takeUnheard(): string | undefined {
    const { unheard } = this;
    this.unheard = undefined;
    return unheard;
  }

  /** For a message that was begun before the branch closed. False when its writer goes on with it. */
  async askUrgency(): Promise<boolean> {
    const status = await this.questions.ask<typeof configFalse | typeof configTrue>({
      message: 'MESSAGES.DOUBLE_VERIFICATION',
      choices: [
        { text: 'BUTTONS.DOUBLE_VERIFICATION_NOT_URGENT', answer: configTrue },
        { text: 'BUTTONS.DOUBLE_VERIFICATION_URGENT', answer: configFalse },
      ],
    });
    if (status) this.setDoubleVerificationStatus(status);
    return !!status;
  }

  /** When the window closes or the branch opens or closes, whichever comes first. */
  private nextChange(): number {
    if (!this.isLimited()) return Infinity;
    const now = this.now();
    const end = windowEnd(this.rules(), this.newestMessageAt());
    return Math.min(end > now ? end : Infinity, nextBranchBoundary(this.branchHours(), now));
  }

  private readClock(): void {
    const hours = this.outgoing.checkBranchHours(false);
    if (hours.isWorkingHours !== this.branchHours().isWorkingHours) this.answer.set(undefined);
    this.branchHours.set(hours);
    this.isChatHours.set(this.outgoing.checkBranchHours(true).isWorkingHours);
    this.now.set(Date.now());
  }
}
