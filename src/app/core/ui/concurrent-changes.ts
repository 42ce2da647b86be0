import { Service, inject } from '@angular/core';
import { isPresent } from '../helpers/blank';
import { escapeHtml } from '../helpers/escape-html';
import { type FieldRules, mergeRecord } from '../helpers/merge-record';
import { CommonService } from './common-service';
import { TextService } from './text-service';

export interface FormInput<T> extends FieldRules<T> {
  /** The record from which the form was filled. */
  loaded: T;
  /** What the form holds now; a field that it lacks is unchanged. */
  input: Partial<T>;
  /** The record as it is now, fetched for this save. */
  latest: T;
  /** What the form calls its fields. */
  labels: Readonly<Partial<Record<keyof T, string>>>;
  /** How the form shows a value that is no plain text. */
  shown?: (record: T, field: keyof T) => string;
  /** Who has changed the record, where the server tells. */
  changedBy?: string;
}

/** Keeps a form from undoing what others have saved since it was opened. */
@Service()
export class ConcurrentChanges {
  private readonly common = inject(CommonService);
  private readonly texts = inject(TextService);

  /**
   * The record to save: the latest one with the user's own changes. Where it would undo somebody
   * else's, the user reads them first; nothing when they would rather not save.
   */
  async merge<T extends object>(form: FormInput<T>): Promise<T | undefined> {
    const { latest, labels, changedBy: name } = form;
    const { record, undone } = mergeRecord(form.loaded, form.input, latest, form);
    if (!undone.length) return record;
    const shown = form.shown ?? ((values, field) => String(values[field] ?? ''));
    const lines = undone.flatMap((field) => {
      const value = shown(latest, field);
      const text = isPresent(value) ? value : this.texts.translate('MESSAGES.NOTHING_ENTERED');
      return labels[field] ? `${this.texts.translate(labels[field])}: ${text}` : [];
    });
    const intro = this.texts.translate(
      name ? 'MESSAGES.NAME_HAS_CHANGED' : 'MESSAGES.SOMEBODY_HAS_CHANGED',
      { name },
    );
    return (await this.maySave(intro, ...lines)) ? record : undefined;
  }

  /** Tells what others have done, in translation keys or finished texts, and asks whether to save. */
  maySave(...news: string[]): Promise<boolean> {
    const lines = [...news, 'MESSAGES.SAVE_ALL_THE_SAME'];
    return this.common.showAlert<boolean>({
      header: 'MESSAGES.CHANGED_MEANWHILE',
      message: lines.map((line) => escapeHtml(this.texts.translate(line))).join('<br>'),
      buttons: [{}, { text: 'BUTTONS.SAVE' }],
    });
  }
}
