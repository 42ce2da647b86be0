import { DestroyRef, Injectable, inject, signal } from '@angular/core';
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

  private readonly busy = signal(false);
  private current = 0;
  private isDone = false;
  /** The action that waits for the user's answer. */
  private asking?: number;
  /** Ends when the page is left: a late answer must not lead the user away from another page. */
  private visit = new AbortController();

  readonly isBusy = this.busy.asReadonly();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.leave());
  }

  get stay(): AbortSignal {
    return this.visit.signal;
  }

  /** The page has done its work and leads back to the calendar. */
  get isLeaving(): boolean {
    return this.isDone;
  }

  enter(): void {
    this.leave();
    this.visit = new AbortController();
    this.isDone = false;
    this.busy.set(false);
  }

  /** Cancels what still asks. What is being sent goes on. */
  leave(): void {
    this.current++;
    this.visit.abort();
  }

  async run(action: () => Promise<void>): Promise<void> {
    // A second tap may come before the question is there. It must not cost the first one its answer.
    if (this.busy() || this.asking === this.current) return;
    const id = ++this.current;
    this.busy.set(true);
    try {
      await action();
    } finally {
      if (id === this.current) this.busy.set(this.isDone);
    }
  }

  /** The visit server's POSTs and PUTs raise no overlay by themselves. */
  withOverlay<Result>(work: Promise<Result>): Promise<Result> {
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
    this.isDone = true;
    if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
    if (!stay.aborted) this.common.redirectToPage(RoutePaths.scheduleCenterVisits);
  }

  /** The page isn't busy meanwhile, and who leaves it cancels the action that asked. */
  private async answerTo<Answer>(answer: Promise<Answer>, none: Answer): Promise<Answer> {
    const id = this.current;
    this.busy.set(false);
    this.asking = id;
    const given = await answer;
    if (id !== this.current) return none;
    this.asking = undefined;
    this.busy.set(true);
    return given;
  }
}
