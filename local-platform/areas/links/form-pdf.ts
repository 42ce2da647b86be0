/*
 * Lays out a form as a text-only PDF. The definition gives the title and the questions, the entry
 * gives the answers; the resulting lines are wrapped at 80 characters and dealt out to pages.
 */
import { dayText } from '../../world/clock';
import { textPdf } from '../../world/pdf';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { requireDefinition, type FormField } from '../forms/definitions';
import type { FormEntry } from '../forms/entries';

/**
 * At 16 units a line from 72, the fortieth line stands at 72 + 39 * 16 = 696.
 */
const linesAPage = 40;

function answerText({ type }: FormField, value = ''): string {
  // Tested before the empty value, so an unticked box reads 'No' and not '-'.
  if (type === 'checkbox') return value ? 'Yes' : 'No';
  if (!value) return '-';
  if (type === 'signature') return 'Signed';
  return type === 'file' ? 'Attached' : value;
}

/** The questions and answers as plain text. */
export function formPdf(world: World, form: FormEntry) {
  const { name, fields } = requireDefinition(world, form.formId);
  // The spacer is a blank, not an empty text, which the wrapping below would drop.
  const lines = [
    name,
    `Submitted by ${displayName(world.person(form.recipientId))} on ${dayText(form.submittedAt ?? form.updatedAt)}`,
    ...fields
      .filter(({ type }) => type !== 'section' && type !== 'media')
      .flatMap((field) => [' ', field.label, answerText(field, form.answers[field.id])]),
  ]
    // The PDF's font has Latin letters only.
    .map((text) => text.replace(/[^\s -ÿ]/g, '?'))
    .flatMap((text) => text.match(/.{1,80}(?=\s|$)|.{80}/g) ?? []);
  const pages = Array.from({ length: Math.ceil(lines.length / linesAPage) }, (_, page) =>
    lines
      .slice(page * linesAPage, (page + 1) * linesAPage)
      .map((text, line) => ({ text: text.trim(), top: 72 + line * 16 })),
  );
  return { fileName: `${name}.pdf`, contentType: 'application/pdf', content: textPdf(pages) };
}
