import { Injectable, computed, inject, signal } from '@angular/core';
import { RoutePaths } from '../../../core/constants/route-paths';
import { escapeHtml } from '../../../core/helpers/escape-html';
import { BusyOverlay } from '../../../core/state/busy-overlay';
import { CommonService } from '../../../core/ui/common-service';
import { isSuccess } from '../../../core/ui/message-rules';
import { type ChoiceQuestion, type DeedQuestion, Questions } from '../../../core/ui/questions';
import { TextService } from '../../../core/ui/text-service';

/** Runs one action of the visit page at a time, from the tap to its outcome. */
@Injectable()
export class ActionRunner {
  private readonly common = inject(CommonService);
  private readonly overlay = inject(BusyOverlay);
  private readonly questions = inject(Questions);
  private readonly texts = inject(TextService);

  /** Ends when the page is left: a late answer must not lead the user away from another page. */
  stay = new AbortController().signal;

  private readonly state = signal<'idle' | 'running' | 'leaving'>('idle');
  readonly isBusy = computed(() => this.state() !== 'idle');

  /** The page has done its work and leads back to the calendar. */
  get isLeaving(): boolean {
    return this.state() === 'leaving';
  }

  enter(visit: AbortSignal): void {
    this.stay = visit;
    this.state.set('idle');
  }

  async run(action: () => Promise<void>): Promise<void> {
    if (this.isBusy()) return;
    const { stay } = this;
    this.state.set('running');
    try {
      await action();
    } finally {
      if (!stay.aborted && this.state() === 'running') this.state.set('idle');
    }
  }

  /** Nothing if the user goes on without waiting. */
  withOverlay<Result>(work: Promise<Result>): Promise<Result | undefined> {
    return this.overlay.during(work);
  }

  /** Whether the user wants the deed. */
  ask(question: DeedQuestion): Promise<boolean> {
    return this.answerTo(this.questions.ask(question), false);
  }

  choose<Answer>(question: ChoiceQuestion<Answer>): Promise<Answer | undefined> {
    return this.answerTo(this.questions.ask(question), undefined);
  }

  /** One message of translation keys or finished texts. */
  tell(...lines: string[]): void {
    const texts = lines.map((line) => escapeHtml(this.texts.translate(line)));
    this.common.showMessage(texts.join('<br>'), { isFailure: !lines.every(isSuccess) });
  }

  showPermissionDeniedMessage(): void {
    this.tell('ERROR_MESSAGES.VISIT_PERMISSION_DENIED');
  }

  /** The page stays busy: while it slides away, its buttons could still be hit. */
  async backToCalendar(delayMs = 0): Promise<void> {
    const { stay } = this;
    this.state.set('leaving');
    if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
    if (!stay.aborted) this.common.redirectToPage(RoutePaths.scheduleCenterVisits);
  }

  /** Who leaves the page cancels the action that asked. */
  private async answerTo<Answer>(answer: Promise<Answer>, none: Answer): Promise<Answer> {
    const { stay } = this;
    const given = await answer;
    return stay.aborted ? none : given;
  }
}
