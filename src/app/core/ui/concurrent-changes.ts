import { Service, inject } from '@angular/core';
import { escapeHtml } from '../helpers/escape-html';
import { type FieldRules, changedFields, mergeRecord, whatArrived } from '../helpers/merge-record';
import { pick } from '../helpers/pick';
import { Page } from '../helpers/pages';
import { CommonService } from './common-service';
import { Questions } from './questions';
import { TextService } from './text-service';

/** How the user knows the fields of a record. */
export interface FieldNames<T> {
  /** What the form calls them. One that follows from another needs no label: nobody is told of it. */
  labels: Readonly<Partial<Record<keyof T, string>>>;
  /** How the form shows a value that is no text. Undefined tells only that it has changed. */
  shown?: (record: T, field: keyof T) => string | undefined;
  /** Who has changed the record, where the server tells. */
  changedBy?: string;
}

export interface FormInput<T> extends FieldRules<T>, FieldNames<T> {
  /** The record from which the form was filled: the same object until a save was answered. */
  loaded: T;
  /** What the form holds now; a field that it lacks is unchanged. */
  input: Partial<T>;
  /** The record as it is now, fetched for this save. */
  latest: T;
}

/** Keeps a form from undoing what others have saved since it was opened. */
@Service()
export class ConcurrentChanges {
  private readonly common = inject(CommonService);
  private readonly page = inject(Page, { optional: true });
  private readonly questions = inject(Questions);
  private readonly texts = inject(TextService);

  /**
   * The user's own changes in earlier saves, by the records from which their form may go on: nobody can
   * ask the server who has changed a field. After a save that was answered, the form begins anew.
   */
  private readonly sent = new WeakMap<object, object>();

  /**
   * The record to save: the latest one with the user's own changes. Where it would undo somebody
   * else's, the user reads them first; nothing when they would rather not save.
   */
  async merge<T extends object>(form: FormInput<T>): Promise<T | undefined> {
    const { loaded, input, latest } = form;
    const sent: Partial<T> = this.sent.get(loaded) ?? {};
    const known = { ...loaded, ...whatArrived(sent, latest, form) };
    const { record, undone } = mergeRecord(known, input, latest, form);
    const news = this.describe(undone, latest, form);
    if (news.length && !(await this.maySave(news))) return undefined;
    const own = { ...sent, ...pick(record, ...changedFields(latest, record, form)) };
    for (const before of [loaded, latest]) this.sent.set(before, own);
    return record;
  }

  /** What the latest record has in these fields, as lines to read; none where no field has a label. */
  describe<T extends object>(
    fields: readonly (keyof T)[],
    latest: T,
    { labels, shown = textOf, changedBy: name }: FieldNames<T>,
  ): string[] {
    const lines = fields.flatMap((field) => {
      const label = this.texts.translate(labels[field]);
      const value = shown(latest, field);
      if (!label || value === undefined) return label || [];
      return `${label}: ${this.texts.translate(value || 'MESSAGES.NOTHING_ENTERED')}`;
    });
    const intro = name ? 'MESSAGES.NAME_HAS_CHANGED' : 'MESSAGES.SOMEBODY_HAS_CHANGED';
    return lines.length ? [this.texts.translate(intro, { name }), ...lines] : [];
  }

  /** Tells what others have done, in translation keys or finished texts, and asks whether to save. */
  async maySave(news: readonly string[]): Promise<boolean> {
    const withNews = (text: string) =>
      [...news, text].map((line) => escapeHtml(this.texts.translate(line))).join('<br>');
    if (this.page?.isGone()) {
      this.common.showMessage(withNews('MESSAGES.CHANGES_NOT_SAVED'), { isFailure: true });
      return false;
    }
    return this.questions.ask({
      header: 'MESSAGES.CHANGED_MEANWHILE',
      message: withNews('MESSAGES.SAVE_ALL_THE_SAME'),
      deed: 'BUTTONS.SAVE',
    });
  }
}

function textOf<T>(record: T, field: keyof T): string | undefined {
  const value = record[field];
  return typeof value === 'string' ? value : undefined;
}
