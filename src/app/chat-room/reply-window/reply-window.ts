import { Injectable, computed, effect, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { SessionService } from '../../core/session/session-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { ChatRows } from '../history/chat-rows';
import { isGeneralMessageOrGroup } from '../page/room-rules';
import { ReplyRules, delayUntil, nextBranchBoundary, replyState, windowEnd } from './reply-rules';

/**
 * Whether a patient may write in a chat now, and whether anybody is there to read it. Both depend on
 * the room and the clock alone, so they are the same on every page that shows the chat.
 */
@Injectable()
export class ReplyWindow {
  private readonly chat = inject(ChatRows);
  private readonly outgoing = inject(OutgoingPush);
  private readonly session = inject(SessionService);
  private readonly settings = inject(TenantSettings);

  private readonly isPatient = this.settings.loggedUserIsPatient();
  private readonly openedAt = Date.now();
  private readonly now = signal(this.openedAt);
  private readonly branchHours = signal(this.outgoing.checkBranchHours(false));
  private readonly isChatHours = signal(this.outgoing.checkBranchHours(true).isWorkingHours);

  private readonly rules = computed<ReplyRules>(() => ({
    messageReplyTimeout: this.settings.getConfigValue(ConfigKeys.messageReplyTimeout),
    isRestrictToBranchHour: this.isRestrictToBranchHour(),
    asksUrgency:
      this.settings.isEnableConfig(ConfigKeys.enableDoubleVerification) &&
      this.settings.getSiteConfigValue(ConfigKeys.workingHour) === AppConstants.configTrue,
  }));
  private readonly newestMessageAt = computed(() => {
    const sent = this.chat.sent();
    return sent ? sent * 1000 : this.openedAt;
  });

  readonly isRestrictToBranchHour = computed(() =>
    this.settings.isEnableConfig(ConfigKeys.restrictToBranchHour),
  );
  readonly isWorkingHours = computed(() => this.branchHours().isWorkingHours);
  /** An answer to a masked message is always taken. */
  readonly state = computed(() =>
    this.isPatient && isGeneralMessageOrGroup(this.chat.record())
      ? replyState(this.rules(), this.newestMessageAt(), this.now(), this.isWorkingHours())
      : 'open',
  );
  /** Whoever came by a link has no other way to write. */
  readonly isEnabledDoNotReplySection = computed(
    () =>
      this.state() === 'closed' &&
      !(Number(this.chat.getLastMessage()?.baseId) || Number(this.chat.record()?.baseId ?? 0)) &&
      !this.session.applessMessagingFlow() &&
      !this.session.userData()?.appLessSession,
  );
  /** Some clinics alert staff to what patients write only within the chat's hours. */
  readonly alertsNobody = computed(() => this.isPatient && !this.isChatHours());

  constructor() {
    // Timers stand still while a phone sleeps; its return to the room brings a fresh page.
    this.chat.loaded$.subscribe(() => this.readClock());
    inject(SharedService)
      .configValuesUpdated.pipe(takeUntilDestroyed())
      .subscribe(() => this.readClock());

    effect((onCleanup) => {
      const next = this.nextChange();
      if (next === Infinity) return;
      const timer = setTimeout(() => this.readClock(), delayUntil(next, Date.now()));
      onCleanup(() => clearTimeout(timer));
    });
  }

  /** When the window closes or the branch opens or closes, whichever comes first. */
  private nextChange(): number {
    if (!this.isPatient) return Infinity;
    const now = this.now();
    const end = windowEnd(this.rules(), this.newestMessageAt());
    return Math.min(end > now ? end : Infinity, nextBranchBoundary(this.branchHours(), now));
  }

  private readClock(): void {
    this.branchHours.set(this.outgoing.checkBranchHours(false));
    this.isChatHours.set(this.outgoing.checkBranchHours(true).isWorkingHours);
    this.now.set(Date.now());
  }
}
