import { DestroyRef, Injectable, inject, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { timer } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import { seriesScopeButtons } from '../rules/series-scope';
import { VisitScheduleService } from '../visit-schedule-service';
import { DeclineDialogComponent } from './decline-dialog-component';
import { Reply, confirmationRequest, updateRequest } from './view-requests';
import { ShownVisit, repeats } from './view-rules';
import { dateAndTime } from './visit-facts';
import { ViewedVisitLoader } from './viewed-visit-loader';
import type { VisitDraft } from './visit-draft';

const { series } = AppConstants.editType;
const header = 'MESSAGES.ARE_YOU_SURE';
const leaveAfterSaveMs = 2000;

const confirm = {
  question: 'MESSAGES.VISIT_CONFIRM',
  button: 'BUTTONS.CONFIRM_VISIT',
  seriesQuestion: 'MESSAGES.RECURRENCE_VISIT_ACCEPT',
  success: 'SUCCESS_MESSAGES.VISIT_CONFIRMED_SUCCESS',
  failure: 'ERROR_MESSAGES.VISIT_CONFIRMATIN_FAILED',
};
const texts = {
  confirm,
  /** The same for staff, whose button has another name. */
  accept: { ...confirm, question: 'MESSAGES.VISIT_ACCEPT', button: 'BUTTONS.ACCEPT_SCHEDULE' },
  decline: {
    question: 'MESSAGES.VISIT_DECLINE',
    button: 'BUTTONS.DECLINE_VISIT',
    seriesQuestion: 'MESSAGES.RECURRENCE_VISIT_DECLINE',
    success: 'SUCCESS_MESSAGES.VISIT_DECLINED_SUCCESS',
    failure: 'ERROR_MESSAGES.VISIT_DECLINED_FAILED',
  },
  save: {
    question: 'LABELS.DO_YOU_WANT_TO_SAVE',
    button: 'BUTTONS.SAVE',
    seriesQuestion: 'MESSAGES.VISIT_MODIFY_REPEATED_EVENTS_CONFIRM',
    success: 'SUCCESS_MESSAGES.VISIT_SAVE_SUCCESS',
    failure: 'ERROR_MESSAGES.VISIT_UPDATE_FAILED',
  },
};

/** What the user can do with the visit of the view page. */
@Injectable()
export class ViewedVisitActions {
  private readonly common = inject(CommonService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly failures = inject(Failures);
  private readonly loader = inject(ViewedVisitLoader);
  private readonly modals = inject(Modals);
  private readonly shared = inject(SharedService);
  private readonly visitScheduleService = inject(VisitScheduleService);

  private readonly saved = signal(false);
  private readonly declineReason = linkedSignal({
    source: this.loader.visit,
    computation: () => '',
  });

  /** From a save's success until the page moves on. */
  readonly isSaved = this.saved.asReadonly();

  confirmVisit(visit: ShownVisit): Promise<boolean> {
    return this.reply(visit, { action: AppConstants.confirm });
  }

  readonly declineVisit = oneAtATime(async (visit: ShownVisit) => {
    await this.modals.show({
      component: DeclineDialogComponent,
      componentProps: {
        staffUser: this.loader.access()?.staffUser,
        reason: this.declineReason,
        decline: (reason: string) => this.reply(visit, { action: AppConstants.decline, reason }),
      },
      id: 'decline-reason-modal',
      cssClass: 'decline-reason-modal',
      backdropDismiss: false,
      label: 'MESSAGES.VISIT_DECLINE_CONFIRMATION',
    });
  });

  async updateVisit(visit: ShownVisit, draft: VisitDraft): Promise<void> {
    if (!(await this.send(visit, 'save', (scope) => updateRequest(visit, draft, scope)))) return;
    this.saved.set(true);
    timer(leaveAfterSaveMs)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        this.saved.set(false);
        this.loader.navigateToCalendarView();
      });
  }

  async openChatModal(visit: ShownVisit): Promise<void> {
    const { record } = visit;
    const question = this.loader.access()?.staffUser
      ? {
          header,
          message: this.common.getTranslateDataWithParam('MESSAGES.VISIT_CHAT_WITH_USER', {
            userRole: AppConstants.userPatient,
            userName: escapeHtml(record.patientName),
          }),
        }
      : { message: this.questionAbout(visit, 'MESSAGES.VISIT_CHAT_WITH_CARE_TEAM') };
    if (!(await this.common.showAlert(question))) return;
    const answer = await this.failures.answerOf(
      this.visitScheduleService.getChatForVisitPaitent(record.visitKey),
    );
    if (answer?.success && answer.data?.chatroomId) {
      await this.presentChatModal(Number(answer.data.chatroomId));
    } else if (answer) {
      this.failures.show(answer.data?.error?.message);
    }
  }

  private readonly presentChatModal = oneAtATime(async (chatroomId: number) => {
    await this.modals.show({
      component: import('../chat/visit-chat-modal-component').then(
        (m) => m.VisitChatModalComponent,
      ),
      componentProps: { chatroomId },
      id: 'chat-modal',
      backdropDismiss: false,
      label: 'LABELS.VISIT_CHAT',
    });
  });

  private async reply(visit: ShownVisit, reply: Omit<Reply, 'staffUser'>): Promise<boolean> {
    const staffUser = !!this.loader.access()?.staffUser;
    const kind = staffUser && reply.action === 'confirm' ? 'accept' : reply.action;
    const isDone = await this.send(visit, kind, (scope) =>
      confirmationRequest(visit, { ...reply, staffUser }, scope),
    );
    if (isDone && !this.destroyRef.destroyed) this.loader.navigateToCalendarView();
    return isDone;
  }

  /** Asks, sends and tells the outcome. True when the server has taken the change. */
  private async send(
    visit: ShownVisit,
    kind: keyof typeof texts,
    bodyFor: (editType: number) => object,
  ): Promise<boolean> {
    const { common, loader } = this;
    const { question, button, seriesQuestion, success, failure } = texts[kind];
    const editType = await (repeats(visit.record) && !loader.isCalendarViewDisabled
      ? this.askScope(this.questionAbout(visit, seriesQuestion))
      : this.ask(this.questionAbout(visit, question), button));
    if (!editType) return false;
    const answer = await this.failures.answerOf(
      this.visitScheduleService.manageVisitData(loader.visitKey, bodyFor(editType), true),
    );
    if (!answer?.success) {
      if (answer) common.showMessage(failure);
      return false;
    }
    common.showMessage(success);
    loader.visitKey = answer.data?.visitKey || loader.visitKey;
    return true;
  }

  /** It lies over the page, which says whose visit it is. */
  private questionAbout({ record, start }: ShownVisit, key: string): string {
    const question = this.common.getTranslateData(key);
    if (!mayActForSeveral(this.shared.userData())) return question;
    return [question, escapeHtml(record.patientName), dateAndTime(start)].join('<br>');
  }

  private async ask(message: string, button: string): Promise<number | false> {
    const buttons = [{ text: 'BUTTONS.CANCEL' }, { text: button }];
    const options = { header, message, buttons, cssClass: 'visit-alert', mode: 'ios' } as const;
    return (await this.common.showAlert<boolean>(options)) && series;
  }

  private askScope(message: string): Promise<number | false> {
    return this.common.showAlert({
      header,
      message,
      buttons: seriesScopeButtons,
      cssClass: 'custom-alert',
      mode: 'ios',
    });
  }
}
