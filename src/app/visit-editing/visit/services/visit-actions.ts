/*
 * Carries each button of the visit page from the tap to its outcome: check rights and fields, ask
 * the user, send, report, and return to the calendar after a success. The flows run inside
 * ActionRunner.run, so a second tap does nothing meanwhile. Others may change the visit while a
 * question is open, so saving hands an isReady check down the chain and repeats it after questions
 * about overlaps and series. Whatever is sent ends in finish. The flows share the store's form and
 * the chosen splitDate.
 */
import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import {
  StaffStatus,
  VisitScheduleConstants,
} from '../../../core/constants/visit-schedule-constants';
import { shownDate } from '../../../core/helpers/day-and-time';
import { escapeHtml } from '../../../core/helpers/escape-html';
import { SharedService } from '../../../core/state/shared-service';
import { TextService } from '../../../core/ui/text-service';
import {
  SavedVisitDay,
  type Translate,
  type VisitDay,
  VisitPermissionService,
  VisitScheduleService,
  dayQuery,
  isDraft,
  isReviewCompleted,
  listedDays,
  seriesScope,
  wallOf,
} from '../../../schedule-center';
import {
  type VisitAction,
  blockingFields,
  firstSectionWith,
  lacksTravel,
} from '../rules/form-errors';
import { type Intent, type Outcome, visitMessages } from '../rules/outcome';
import { overlapDates } from '../rules/overlap';
import {
  type SaveChoice,
  type VisitAvailabilityCheck,
  actionBody,
  planChecks,
  planSave,
  shortenedSeries,
} from '../rules/save-plan';
import { datesToDelete, lastDayToKeep, needsDayVisits } from '../rules/series-end';
import {
  datesLeftOut,
  getRevisedDates,
  isEditSeriesMode,
  possibleSplitDate,
} from '../rules/series';
import { callsOffSeries, staffStatusChange } from '../rules/statuses';
import { datesToSave, visitSummary } from '../rules/visit-days';
import { type StoredVisit, staffIdsOf, visitAssignedTo } from '../rules/visit-form';
import { ActionRunner } from './action-runner';
import { answerOrNothing } from '../../answer-or-nothing';
import { addDays } from '../../timing/span';
import { SectionScroller } from './section-scroller';
import { VisitAttachments } from './visit-attachments';
import { VisitRefresh } from './visit-refresh';
import { VisitSaver } from './visit-saver';
import { VisitStore } from './visit-store';

/**
 * A planned check together with the visit it ran into. Without a visitKey the other visit can't be
 * looked up, and only the days are shown.
 */
interface Overlap {
  readonly check: VisitAvailabilityCheck;
  readonly visitKey?: string;
  /** It was found because an earlier try may have saved it. */
  readonly isOwn?: boolean;
}

/**
 * How to leave after a success. Saving gives the day for the calendar, while deleting a whole
 * visit gives a delay.
 */
interface Finish {
  readonly day?: VisitDay;
  readonly leaveAfterMs?: number;
}

const { series } = AppConstants.editType;
const leaveAfterDeleteMs = 2000;

/** What the buttons of the visit page do: check, ask, send, report and leave. */
@Injectable()
export class VisitActions {
  private readonly attachments = inject(VisitAttachments);
  private readonly permissions = inject(VisitPermissionService);
  private readonly refresh = inject(VisitRefresh);
  private readonly runner = inject(ActionRunner);
  private readonly savedVisit = inject(SavedVisitDay);
  private readonly saver = inject(VisitSaver);
  private readonly scroller = inject(SectionScroller);
  private readonly service = inject(VisitScheduleService);
  private readonly shared = inject(SharedService);
  private readonly store = inject(VisitStore);
  private readonly texts = inject(TextService);
  /**
   * An arrow function, so that it can be handed to the rules without losing its this.
   */
  private readonly translate: Translate = (key, params) => this.texts.translate(key, params);

  /** What was chosen for a split that may have to be finished. */
  private splitDate = '';

  handleAction(action: VisitAction, intent?: Intent): Promise<void> {
    return this.runner.run(async () => {
      // Checked before any question, so nobody answers one for an action that can't run. For
      // drafts and saves isReady repeats it later, on the refreshed visit.
      if (!this.mayRun(action)) return;
      if (action === 'review-complete') return this.reviewCompleted();
      if (!(await this.mayLackTravel())) return;
      // The visit as others have changed it meanwhile may need other fields. A split that was begun is
      // finished as it was meant: the old series may have ended, and only the answer was lost.
      const isReady = async () =>
        (await this.saver.findNewHalf()) &&
        (!!this.saver.unfinishedSplit || (await this.refresh.maySave())) &&
        this.mayRun(action);
      if (action === 'save-as-draft') await this.saveAsDraftConfirm(isReady);
      else await this.visitAvailablityCheckandSave(isReady, intent);
    });
  }

  async completeVisit(): Promise<void> {
    // Has to come before the change below: run would ignore the tap, but the form would already
    // say completed.
    if (this.runner.isBusy()) return;
    if (!this.store.rights().canEditOperationalFields) {
      return this.runner.showPermissionDeniedMessage();
    }
    // The status is set first so that handleAction checks the form as that of a completed visit.
    // If a field is missing, the form keeps this status while the user fills it in.
    this.store.change((form, context) => staffStatusChange(form, StaffStatus.completed, context));
    await this.handleAction('update', 'complete');
  }

  deleteVisitConfirmation(): Promise<void> {
    return this.runner.run(async () => {
      // Taken before catchUp, which may replace the stored visit, so that changedLines can compare
      // the two.
      const before = this.store.stored();
      const news = await this.refresh.catchUp();
      const stored = this.store.stored();
      // An empty list of news is truthy and goes on. A missing one means that the current state
      // isn't known, and nothing is deleted.
      if (!news || !before || !stored) return;
      // The visit may have begun, and what its staff has recorded goes with it.
      const lines = [...news, ...this.refresh.changedLines(before, news)];
      lines.push(this.about(stored.form, [stored.form.startDate]));
      if (await this.askToDelete(lines)) await this.deleteVisit(stored);
    });
  }

  /** What deleting a series from the day on takes away. */
  aboutDeleted(stored: StoredVisit, day: string): string {
    return this.about(stored.form, datesToDelete(stored, day, Date.now()));
  }

  /** Deletes the occurrences from the day on, but for one that has begun. */
  deleteVisitSeries(day: string): Promise<void> {
    return this.runner.run(async () => {
      const news = await this.refresh.catchUp(this.store.stored()?.form.seriesEndDate);
      const stored = this.store.stored();
      // Without news there is no question here. Any news has to be agreed to first, as the series
      // is no longer what the user saw.
      if (!news || !stored || (news.length && !(await this.askToDelete(news)))) return;
      // The day's visits are requested only if the decision depends on them. Otherwise an empty
      // success takes the same path below.
      const answer = needsDayVisits(stored, day, Date.now())
        ? await answerOrNothing(this.service.getVisits(dayQuery(stored.record, day)))
        : { success: true, data: [] };
      if (!answer?.success) return this.runner.tell(...visitMessages('delete', { success: false }));
      const lastDay = lastDayToKeep(stored, day, answer.data ?? []);
      // With no day to keep, the whole visit is deleted. Otherwise the series stays and is sent
      // shortened: if the last day to keep is 5 May, that is the day passed on as its end.
      if (!lastDay) return this.deleteVisit(stored);
      await this.send('delete', shortenedSeries(stored, lastDay, this.store.settings()));
    });
  }

  /** Mileage and drive time need not be entered, but not everybody can add them afterwards. */
  private async mayLackTravel(): Promise<boolean> {
    const isAsked = lacksTravel(this.store.form(), this.store.context());
    // Those who may edit completed visits can add the travel later, so they aren't asked.
    if (!isAsked || this.permissions.mayEditCompletedVisits()) return true;
    const isMeant = await this.runner.ask({
      message: 'MESSAGES.VISIT_COMPLETE_WITHOUT_TRAVEL',
      deed: 'BUTTONS.COMPLETE',
      refusal: 'BUTTONS.KEEP_EDITING',
    });
    if (!isMeant) this.scroller.expandAndScroll('schedule-status-accordion');
    return isMeant;
  }

  private mayRun(action: VisitAction): boolean {
    // Noted before the checks, so it is recorded even for an action that is then refused.
    this.store.noteAction(action);
    const rights = this.store.rights();
    if (!rights.shouldAllowVisitEditing) {
      this.runner.showPermissionDeniedMessage();
      return false;
    }
    const stored = this.store.stored();
    // A stored visit may have been sent since the page was opened, and then it can't go back to
    // being a draft.
    if (action === 'save-as-draft' && stored && !isDraft(stored.record)) {
      this.runner.tell('MESSAGES.VISIT_WAS_SENT');
      return false;
    }
    // The first section with a blocking field is opened and stops the action. No such section
    // means that it may run.
    const section = firstSectionWith(blockingFields(action, this.store.errors(), rights));
    if (section) this.scroller.expandAndScroll(section);
    return !section;
  }

  private askToDelete(news: readonly string[]): Promise<boolean> {
    return this.runner.ask({
      message: this.asMessage([...news, 'LABELS.DELETE_VISIT']),
      deed: 'BUTTONS.DELETE',
    });
  }

  private asMessage(lines: readonly string[]): string {
    // Each line is escaped after translation and before joining, because names and titles end up
    // in HTML. Escaping the joined text would show the line breaks as characters.
    return lines.map((line) => escapeHtml(this.texts.translate(line))).join('<br>');
  }

  private async visitAvailablityCheckandSave(
    isReady: () => Promise<boolean>,
    intent: Intent | undefined,
  ): Promise<void> {
    // Comes before planChecks, since the refresh may change the form and context from which the
    // checks are planned.
    if (!(await isReady())) return;
    // The new series of an unfinished split would be found in its own way.
    const checks = this.saver.unfinishedSplit
      ? []
      : planChecks(this.store.form(), this.store.context());
    if (!(await this.mayOverlap(checks, isReady))) return;
    // A new visit has no stored series to change or split, so it skips those questions and asks
    // about sending instead.
    if (!this.store.stored()) return this.saveVisitConfirm();
    if (!(await this.mayUpdateSeries(isReady))) return;
    const from = await this.askSplitDate();
    // Compared with undefined, because an empty string is a real answer meaning the whole series.
    if (from !== undefined) await this.manageVisit(intent ?? 'update', { isDraft: false, from });
  }

  /** From which day on a series that hasn't begun changes; "" is all of it, and nothing a way back. */
  private async askSplitDate(): Promise<string | undefined> {
    const [form, context] = [this.store.form(), this.store.context()];
    const { stored, now } = context;
    // The form already holds a split, so there is nothing to ask. The day after the end of the old
    // part is remembered: an end on 14 May gives 15 May.
    if (form.revised) {
      this.splitDate = addDays(form.seriesEndDate, 1);
      return '';
    }
    const begun = this.saver.unfinishedSplit;
    // Who takes the split back means the days of the series, from the first one that the old half lost.
    if (begun) return (stored && getRevisedDates(stored, now, this.splitDate)?.new) ?? begun;
    // Cleared only after the unfinished split was dealt with, as that branch still needs the date
    // chosen in the earlier try.
    this.splitDate = '';
    const date = possibleSplitDate(form, context);
    if (!date) return '';
    const day = shownDate(date);
    // Nobody has heard of a draft, and what stays of the old series isn't sent.
    const question =
      stored && isDraft(stored.record)
        ? 'MESSAGES.VISIT_SERIES_DRAFT_FROM_WHEN'
        : 'MESSAGES.VISIT_SERIES_FROM_WHEN';
    const chosen = await this.runner.choose({
      message: this.asMessage([question, this.about()]),
      choices: [
        { text: 'BUTTONS.ALL', answer: '' },
        { text: this.texts.translate('BUTTONS.FROM_DAY_ON', { day }), answer: date },
      ],
      refusal: 'BUTTONS.CANCEL',
    });
    // Remembered in case the save breaks off between the two halves. A cancel clears it, and
    // undefined goes back to the caller.
    this.splitDate = chosen ?? '';
    return chosen;
  }

  /** What the user may not have seen of a change to many visits. */
  private async mayUpdateSeries(isReady: () => Promise<boolean>): Promise<boolean> {
    const [form, context] = [this.store.form(), this.store.context()];
    const leftOut = datesLeftOut(form, context);
    const isCalledOff = callsOffSeries(form, context);
    // An ordinary change asks nothing. Both reasons can hold at once, and then one question
    // carries both lines.
    if (!leftOut.length && !isCalledOff) return true;
    const lines = isCalledOff ? ['MESSAGES.VISIT_SERIES_CALLED_OFF'] : [];
    if (leftOut.length) {
      const days = listedDays(
        leftOut.map((date) => wallOf(date)),
        this.translate,
      );
      lines.push(this.texts.translate('MESSAGES.VISIT_DAYS_LEFT_OUT', { days }));
    }
    const isMeant = await this.runner.ask({
      message: this.asMessage([...lines, this.about(form)]),
      deed: 'BUTTONS.UPDATE',
      refusal: 'BUTTONS.KEEP_EDITING',
    });
    // The visit may have changed while the question was open, so agreement alone isn't enough.
    return isMeant && isReady();
  }

  /**
   * The second default builds on the first, so a form given alone is summed up with its own days.
   * Deleting passes its days instead, since they differ from those to save.
   */
  private about(form = this.store.form(), dates = datesToSave(form, this.store.context())): string {
    return visitSummary(form, dates, this.translate);
  }

  /** Whether the visits are wanted beside what is there already, as far as that can be asked. */
  private async mayOverlap(
    planned: readonly VisitAvailabilityCheck[],
    isReady: () => Promise<boolean>,
  ): Promise<boolean> {
    const overlaps = await this.saver.findOverlaps(planned);
    // No list means that the check couldn't be made, and saving stops. An empty list goes on
    // without a question, so isReady needn't run again.
    if (!overlaps) return false;
    return !overlaps.length || ((await this.availabilityCheckAlert(overlaps)) && isReady());
  }

  private async availabilityCheckAlert(overlaps: readonly Overlap[]): Promise<boolean> {
    const others = await Promise.all(overlaps.map((overlap) => this.nameOverlap(overlap)));
    // Added once, however many of the overlaps may come from an earlier try.
    if (overlaps.some(({ isOwn }) => isOwn)) others.push('MESSAGES.VISIT_MAY_BE_YOURS');
    return this.runner.ask({
      message: this.asMessage([this.about(), 'LABELS.CONFIRM_VISIT_OVERLAPPING', ...others]),
      deed: 'BUTTONS.CONTINUE',
    });
  }

  /** The check names the other visit only by its key, and somebody else's may be hidden. */
  private async nameOverlap({ check, visitKey }: Overlap): Promise<string> {
    const answer = visitKey
      ? await answerOrNothing(this.service.getVisits({}, visitKey))
      : undefined;
    // An answer that carries an error counts as no record, so the line falls back to the days
    // alone.
    const record = answer?.data?.error ? undefined : answer?.data;

    const dates = overlapDates(check, this.store.form().timeZone, record);
    const days = listedDays(
      dates.map((date) => wallOf(date)),
      this.translate,
    );
    const { eventVisitTitle, patientName, assignedUserName } = record ?? {};
    // Empty parts are dropped before joining, so a record with a title but no names gives the days
    // and the title with one dot between them.
    return [days, eventVisitTitle, patientName, assignedUserName].filter(Boolean).join(' · ');
  }

  /** The staff hear of the visit as soon as it is sent, which nobody can take back. */
  private async saveVisitConfirm(): Promise<void> {
    const names = visitAssignedTo(this.store.form());
    const question = `${this.texts.translate('LABELS.DO_YOU_WANT_TO_SEND_CONFIRM')} ${names}?`;
    // Without an assignee there is nobody to send it to, so the visit is created without a
    // question. A cancel gives undefined, and nothing is saved.
    const intent = names
      ? await this.runner.choose<Intent>({
          message: this.asMessage([question, this.about()]),
          choices: [
            { text: 'BUTTONS.SAVE_AS_DRAFT', answer: 'draft', cssClass: 'alert-cancel' },
            { text: 'BUTTONS.SEND', answer: 'create' },
          ],
          refusal: 'BUTTONS.CANCEL',
        })
      : 'create';
    if (intent) await this.manageVisit(intent, { isDraft: intent === 'draft' });
  }

  private async saveAsDraftConfirm(isReady: () => Promise<boolean>): Promise<void> {
    // The stored visit decides, not the form: only a series that exists already can be changed in
    // part. Otherwise the scope is the series without asking.
    const editType = this.store.stored()?.form.recurrence
      ? await this.runner.choose({
          message: this.asMessage(['LABELS.VISIT_SAVE_AS_DRAFT_MODIFY', this.about()]),
          ...seriesScope,
        })
      : series;
    // The order matters: the scope is chosen first, then the visit is refreshed, then overlaps are
    // looked for. A draft plans no checks of its own, but findOverlaps still runs.
    if (!editType || !(await isReady()) || !(await this.mayOverlap([], isReady))) return;
    await this.manageVisit('draft', { isDraft: true, editType });
  }

  private async reviewCompleted(): Promise<void> {
    const before = this.store.stored();
    const news = await this.refresh.catchUp();
    const stored = this.store.stored();
    if (!news || !before || !stored) return;
    // Somebody else has completed the review meanwhile, so the user gets the news and nothing is
    // sent.
    if (isReviewCompleted(stored.record)) return this.runner.tell(...news);
    // It is sent without the form, and nobody can edit the visit afterwards.
    const isLosing = this.store.hasChanges() || this.attachments.hasChanges();
    const changes = this.refresh.changedLines(before, news);
    const lines = [...news, ...changes, 'MESSAGES.COMPLETE_VISIT'];
    if (isLosing) lines.push('MESSAGES.GOING_TO_DISCARD_CHANGES');
    const question = { message: this.asMessage(lines), deed: 'BUTTONS.REVIEW_COMPLETE' };
    if (!(await this.runner.ask(question))) return;
    await this.send('review', actionBody(VisitScheduleConstants.complete, stored));
  }

  private async manageVisit(intent: Intent, choice: SaveChoice): Promise<void> {
    // Form and files are taken before the work starts, so that plan and later comparison rest on
    // what was sent.
    const [sent, files] = [this.store.form(), this.attachments.pending()];
    // Noted before saving, for the case where the update turns out to be stored although its
    // answer was a failure. The outcome is then a success whose files are reported as failed.
    const upload = this.attachments.hasChanges() ? ('failed' as const) : undefined;
    const plan = planSave(sent, this.store.context(), choice);
    const work = this.saver.manageVisit(plan, files).then(async (outcome) => {
      // Who doesn't wait for the files hears of no success, and saves once more.
      const mayBeStored = outcome.success || outcome.isUnknown;
      // Set within the work and not after the overlay, so it happens even if the user stops
      // waiting.
      this.store.sent = mayBeStored ? this.store.form() : undefined;
      // Only a failed update is looked up again. A success needs no second look, and an unknown
      // outcome is reported as unknown.
      if (plan.kind !== 'update' || outcome.success || outcome.isUnknown) return outcome;
      return (await this.refresh.isDone(intent, sent)) ? { success: true, upload } : outcome;
    });
    await this.finish(intent, work, { day: this.savedDay(choice) });
  }

  /** A series that is edited as a whole has no day of its own. */
  private savedDay({ isDraft }: SaveChoice): VisitDay | undefined {
    const form = this.store.form();
    if (isEditSeriesMode(this.store.stored())) return undefined;
    // Of several chosen dates the first in the list stands for all of them.
    const [date] = form.showMultipleDatesSelection ? form.multipleDates : [form.startDate];
    const userId = String(this.shared.userData()?.userId);
    const { startTime: time, timeZone } = form;
    return { date, time, timeZone, isOwn: isDraft || staffIdsOf(form).includes(userId) };
  }

  private deleteVisit(stored: StoredVisit): Promise<void> {
    return this.send('delete', actionBody(AppConstants.delete, stored), leaveAfterDeleteMs);
  }

  private async send(intent: Intent, body: object, leaveAfterMs = 0): Promise<void> {
    // A failure may only mean that the change is there already, so the current state is checked
    // before it is reported as one.
    const work = this.saver.send(body).then(async (outcome) => {
      if (outcome.success || outcome.isUnknown) return outcome;
      return (await this.refresh.isDone(intent)) ? { success: true } : outcome;
    });
    await this.finish(intent, work, { leaveAfterMs });
  }

  private async finish(
    intent: Intent,
    work: Promise<Outcome>,
    { day, leaveAfterMs }: Finish,
  ): Promise<void> {
    // Taken before waiting, because entering another visit replaces the runner's signal.
    const { stay } = this.runner;
    // No outcome means that the user went on without waiting, which counts as unknown and not as a
    // plain failure.
    const outcome = (await this.runner.withOverlay(work)) ?? { success: false, isUnknown: true };
    this.runner.tell(...visitMessages(intent, outcome));
    // The message above appears even if the page was left, but the day is kept and the calendar
    // opened only if the user is still here. A failure stays on the page with the form as it is.
    if (stay.aborted || !outcome.success) return;
    // Kept before leaving, so that the day is in place when the calendar opens.
    if (day) this.savedVisit.keep(day);
    await this.runner.backToCalendar(leaveAfterMs);
  }
}
