import {
  DOCUMENT,
  DestroyRef,
  Injectable,
  type Signal,
  inject,
  linkedSignal,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { timer } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { escapeHtml } from '../../core/helpers/escape-html';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { ConcurrentChanges } from '../../core/ui/concurrent-changes';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { seriesScope } from '../rules/series-scope';
import { listedDays } from '../rules/listed-days';
import { type Translate, visitNews } from '../rules/visit-news';
import { VisitScheduleService } from '../visit-schedule-service';
import { draftNames, movedNews, undoneBy, withInput } from './changes-meanwhile';
import { DeclineDialogComponent } from './decline-dialog-component';
import { Reply, confirmationRequest, updateRequest } from './view-requests';
import { ShownVisit, repeats } from './view-rules';
import { dateAndTime } from './visit-facts';
import { ViewedVisitLoader } from './viewed-visit-loader';
import { type VisitDraft, draftOf } from './visit-draft';

const { series } = AppConstants.editType;
const leaveAfterSaveMs = 2000;

const confirm = {
  question: 'MESSAGES.VISIT_CONFIRM',
  wholeSeriesQuestion: 'MESSAGES.VISIT_CONFIRM_SERIES',
  button: 'BUTTONS.CONFIRM_VISIT',
  wholeSeriesButton: 'BUTTONS.CONFIRM_ALL_VISITS',
  seriesQuestion: 'MESSAGES.RECURRENCE_VISIT_ACCEPT',
  success: 'SUCCESS_MESSAGES.VISIT_CONFIRMED_SUCCESS',
  failure: 'ERROR_MESSAGES.VISIT_CONFIRMATIN_FAILED',
};
const texts = {
  confirm,
  /** The same for staff, whose button has another name. */
  accept: {
    ...confirm,
    question: 'MESSAGES.VISIT_ACCEPT',
    wholeSeriesQuestion: 'MESSAGES.VISIT_ACCEPT_SERIES',
    button: 'BUTTONS.ACCEPT_SCHEDULE',
    wholeSeriesButton: 'BUTTONS.ACCEPT_ALL_VISITS',
  },
  decline: {
    question: 'MESSAGES.VISIT_DECLINE',
    wholeSeriesQuestion: 'MESSAGES.VISIT_DECLINE_SERIES',
    button: 'BUTTONS.DECLINE_VISIT',
    wholeSeriesButton: 'BUTTONS.DECLINE_ALL_VISITS',
    seriesQuestion: 'MESSAGES.RECURRENCE_VISIT_DECLINE',
    success: 'SUCCESS_MESSAGES.VISIT_DECLINED_SUCCESS',
    failure: 'ERROR_MESSAGES.VISIT_DECLINED_FAILED',
  },
  save: {
    question: 'LABELS.DO_YOU_WANT_TO_SAVE',
    wholeSeriesQuestion: 'MESSAGES.VISIT_SAVE_SERIES',
    button: 'BUTTONS.SAVE',
    wholeSeriesButton: 'BUTTONS.SAVE',
    seriesQuestion: 'MESSAGES.VISIT_MODIFY_REPEATED_EVENTS_CONFIRM',
    success: 'SUCCESS_MESSAGES.VISIT_SAVE_SUCCESS',
    failure: 'ERROR_MESSAGES.VISIT_UPDATE_FAILED',
  },
};

type Deed =
  { kind: 'save'; draft: VisitDraft } | { kind: 'confirm' | 'accept' | 'decline'; reply: Reply };

function bodyOf(visit: ShownVisit, deed: Deed, editType: number): object {
  return 'draft' in deed
    ? updateRequest(visit, deed.draft, editType)
    : confirmationRequest(visit, deed.reply, editType);
}

/** What the user can do with the visit of the view page. */
@Injectable()
export class ViewedVisitActions {
  private readonly common = inject(CommonService);
  private readonly concurrent = inject(ConcurrentChanges);
  private readonly destroyRef = inject(DestroyRef);
  private readonly failures = inject(Failures);
  private readonly loader = inject(ViewedVisitLoader);
  private readonly location = inject(DOCUMENT).location;
  private readonly modals = inject(Modals);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly visitScheduleService = inject(VisitScheduleService);

  private readonly saved = signal(false);
  private readonly declineReason = linkedSignal({
    source: () => this.loader.visit()?.record.visitKey,
    computation: () => '',
  });

  private readonly isAskingWhy = signal(false);

  /** The visit that the page shows now, and the one that it showed before a save was given up. */
  private givenUp?: { latest: ShownVisit; before: ShownVisit };

  private sent?: VisitDraft;

  /** From a save's success until the page moves on. */
  readonly isSaved = this.saved.asReadonly();

  /** Whether a reason for declining was typed that the server hasn't taken. */
  isDeclining(): boolean {
    return this.isAskingWhy() && this.declineReason().trim() !== '';
  }

  confirmVisit(visit: ShownVisit): Promise<boolean> {
    return this.reply(visit, { action: AppConstants.confirm });
  }

  readonly declineVisit = oneAtATime(async (visit: ShownVisit) => {
    const { wholeSeriesQuestion, wholeSeriesButton, button } = texts.decline;
    this.isAskingWhy.set(true);
    await this.modals.ask({
      component: DeclineDialogComponent,
      componentProps: {
        staffUser: this.loader.access()?.staffUser,
        title: visit.days ? wholeSeriesQuestion : 'MESSAGES.VISIT_DECLINE_CONFIRMATION',
        deed: visit.days ? wholeSeriesButton : button,
        visitName: [...this.nameOf(visit), ...this.daysOf(visit)],
        reason: this.declineReason,
        decline: (reason: string) => this.reply(visit, { action: AppConstants.decline, reason }),
      },
      id: 'decline-reason-modal',
      cssClass: 'decline-reason-modal',
      backdropDismiss: false,
      label: 'MESSAGES.VISIT_DECLINE_CONFIRMATION',
    });
    this.isAskingWhy.set(false);
  });

  async updateVisit(visit: ShownVisit, draft: Signal<VisitDraft>): Promise<void> {
    if (!(await this.send(visit, { kind: 'save', draft: draft() }))) return;
    this.saved.set(true);
    timer(leaveAfterSaveMs)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        this.saved.set(false);
        this.loader.navigateToCalendarView();
      });
  }

  async openChatModal(visit: ShownVisit): Promise<void> {
    if (this.loader.isChatLocked) return this.askForCode();
    const { record } = visit;
    const message = this.loader.access()?.staffUser
      ? this.texts.translate('MESSAGES.VISIT_CHAT_WITH_USER', {
          userRole: AppConstants.userPatient,
          userName: escapeHtml(record.patientName),
        })
      : this.questionAbout(visit, 'MESSAGES.VISIT_CHAT_WITH_CARE_TEAM');
    if (!(await this.questions.ask({ message, deed: 'BUTTONS.CHAT' }))) return;
    const answer = await this.failures.answerOf(
      this.visitScheduleService.getChatForVisitPaitent(record.visitKey),
    );
    if (answer?.success && answer.data?.chatroomId) {
      const [patientName] = this.nameOf(visit);
      await this.presentChatModal({ chatroomId: Number(answer.data.chatroomId), patientName });
    } else if (answer) {
      this.failures.show(answer.data?.error?.message);
    }
  }

  /** The address is still that of the link, whose page then leads back here. */
  private async askForCode(): Promise<void> {
    const question = { message: 'MESSAGES.VISIT_CHAT_NEEDS_CODE', deed: 'BUTTONS.SEND_CODE' };
    if (!(await this.questions.ask(question))) return;
    sessionStorage.setItem(storageKeys.applessWantsCode, AppConstants.trueAsString);
    this.location.reload();
  }

  private readonly presentChatModal = oneAtATime(async (componentProps: object) => {
    await this.modals.show({
      component: import('../chat/visit-chat-modal-component').then(
        (m) => m.VisitChatModalComponent,
      ),
      componentProps,
      id: 'chat-modal',
      backdropDismiss: false,
      label: 'LABELS.VISIT_CHAT',
    });
  });

  private async reply(visit: ShownVisit, answer: Omit<Reply, 'staffUser'>): Promise<boolean> {
    const staffUser = !!this.loader.access()?.staffUser;
    const kind = staffUser && answer.action === 'confirm' ? 'accept' : answer.action;
    const isDone = await this.send(visit, { kind, reply: { ...answer, staffUser } });
    if (isDone && !this.destroyRef.destroyed) this.leave();
    return isDone;
  }

  /** With a reason that has been sent, or that nobody wants any more. */
  private leave(): void {
    this.isAskingWhy.set(false);
    this.loader.navigateToCalendarView();
  }

  /**
   * Sends and tells the outcome. True when the server has taken the change. If others have
   * changed the visit since it was loaded, the page shows what it is now, and a question comes first.
   */
  private async send(
    visit: ShownVisit,
    deed: Deed,
    news: readonly string[] = [],
  ): Promise<boolean> {
    const { common, loader } = this;
    const { success, failure } = texts[deed.kind];
    const editType = await this.scopeOf(visit, deed, news);
    if (!editType) return false;

    const latest = await loader.fetchLatest(visit, editType === series);
    if (latest === 'gone') this.leave();
    if (!latest || latest === 'gone') return false;
    const isSave = 'draft' in deed;
    const before = isSave && this.givenUp?.latest === visit ? this.givenUp.before : visit;
    this.givenUp = undefined;
    const changes = this.changesOf(before, latest, deed);
    const due = isSave ? { ...deed, draft: withInput(visit, deed.draft, latest) } : deed;
    if (changes.length && this.isOffered(deed)) {
      const isDone = await this.send(latest, due, changes);
      // The input still stands over what others have put there, so the next save asks again.
      if (!isDone) this.givenUp = { latest, before };
      return isDone;
    }
    if (changes.length) {
      common.showMessage(changes.map(escapeHtml).join('<br>'), { isFailure: true });
      return false;
    }

    if ('draft' in due) this.sent = due.draft;
    const body = bodyOf(latest, due, editType);
    const answer = await this.failures.answerOf(
      this.visitScheduleService.manageVisitData(loader.visitKey, body),
    );
    if (!answer?.success) {
      if (answer) common.showMessage(answer.data?.error?.message || failure);
      return false;
    }
    common.showMessage(success);
    loader.visitKey = answer.data?.visitKey || loader.visitKey;
    return true;
  }

  /** The tap has said that the deed is meant. Only a series, or news, still bring a question. */
  private async scopeOf(
    visit: ShownVisit,
    { kind }: Deed,
    news: readonly string[],
  ): Promise<number | undefined> {
    const { question, wholeSeriesQuestion, seriesQuestion } = texts[kind];
    const message = (key: string) =>
      [
        ...news.map(escapeHtml),
        this.questionAbout(visit, key),
        ...this.daysOf(visit).map(escapeHtml),
      ].join('<br>');
    if (repeats(visit.record) && !visit.days) {
      return this.questions.ask({ message: message(seriesQuestion), ...seriesScope });
    }
    // Neither a link nor a notification names a day, so the answer holds for all of them. Who declines
    // has read that beside the reason.
    const isAsked = (!!visit.days && kind !== 'decline') || news.length > 0;
    const text = visit.days ? wholeSeriesQuestion : question;
    const deed = visit.days ? texts[kind].wholeSeriesButton : texts[kind].button;
    const isMeant = !isAsked || (await this.questions.ask({ message: message(text), deed }));
    return isMeant ? series : undefined;
  }

  /** What the user has to know before the deed. An answer is given to the times that were read. */
  private changesOf(before: ShownVisit, now: ShownVisit, deed: Deed): string[] {
    const translate: Translate = (key, params) => this.texts.translate(key, params);
    const news = visitNews(before.record, now.record, translate);
    return 'draft' in deed
      ? [
          ...news,
          ...this.concurrent.describe(
            undoneBy(before, deed.draft, now, this.sent),
            draftOf(now),
            draftNames,
          ),
        ]
      : [...news, ...movedNews(before, now, translate)];
  }

  private isOffered(deed: Deed): boolean {
    const access = this.loader.access();
    return !!access && ('draft' in deed ? !access.isDisabledField : access.showConfirmButton);
  }

  private questionAbout(visit: ShownVisit, key: string): string {
    const lines = [this.texts.translate(key), ...this.nameOf(visit)];
    return lines.map(escapeHtml).join('<br>');
  }

  /** What lies over the page hides whose visit it is. */
  private nameOf({ record, start }: ShownVisit): string[] {
    return mayActForSeveral(this.shared.userData()) ? [record.patientName, dateAndTime(start)] : [];
  }

  private daysOf({ days }: ShownVisit): string[] {
    return days ? [listedDays(days, (key, params) => this.texts.translate(key, params))] : [];
  }
}
