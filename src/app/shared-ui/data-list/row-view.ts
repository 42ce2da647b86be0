import { AppConstants } from '../../core/constants/app-constants';
import { isBlank, isPresent } from '../../core/helpers/blank';
import { formatDate } from '../../core/helpers/dates';
import { type DateInput, readDate } from '../../core/helpers/read-date';
import { sanitiseMarkup } from '../../core/ui/sanitise-markup';
import type { RowActionButton } from '../row-actions/row-action-buttons';
import type { ListViewer } from './list-viewer';
import type { ActionableRecord } from './row-records';

/** A row as it is drawn: nothing is left to decide. */
export interface RowView {
  /** Top to bottom, none of them empty. */
  lines: readonly RowLine[];
  /** Stands last, behind a clock. */
  time?: number;
  /** What happened then, where the row itself doesn't tell. */
  timeLabel?: string;
  /** White with a bar at its start, or grey. */
  isBright: boolean;
  /** Neither read nor unread, and so neither dimmed nor marked. */
  isPlain?: boolean;
  isUnread?: boolean;
  isDisabled?: boolean;
  /** The record is on its way to the archive. */
  isArchiving?: boolean;
  /** A tap leads on to another page. */
  hasChevron: boolean;
  /** The user may still change what was filled in. */
  isEditable?: boolean;
  /** The Sync button: the answers are still on the phone only, or have been uploaded. */
  sync?: 'due' | 'done';
  actions: readonly Readonly<RowActionButton>[];
  /** Other rows of the list have actions, and what stands at the end is in line with theirs. */
  keepsRoom: boolean;
}

export interface RowLine {
  text: string;
  /** Follow the text and are not broken at the end of a line, as numbers must not be. */
  pieces?: readonly string[];
  /** The text holds markup, made harmless. */
  isMarkup?: boolean;
  /** Accented lines stand out in bright rows; "short" keeps a long text to one line. */
  look?: 'title' | 'strong' | 'accent' | 'title accent' | 'title accent short' | 'strong accent';
}

export type Translate = (key: string) => string;

/** Lines without a text are left out, so that no row has gaps. */
export function rowLines(...lines: (RowLine | false | undefined)[]): RowLine[] {
  return lines.filter(
    (line): line is RowLine => !!line && (isPresent(line.text) || !!line.pieces?.length),
  );
}

/** A text for a line; missing values give an empty one. */
export function textOf(value: unknown): string {
  return isBlank(value) ? '' : String(value);
}

/** "Site: Northgate", or nothing without a value. */
export function labelled(label: string, value: unknown): string {
  return isBlank(value) ? '' : `${label}: ${String(value)}`;
}

/** Names may hold character entities such as "&amp;"; those without any are plain text. */
export function nameLine(name: string, line: Partial<RowLine> = {}): RowLine {
  return /[<&]/.test(name)
    ? { ...line, text: sanitiseMarkup(name), isMarkup: true }
    : { ...line, text: name };
}

/** Unknown dates come as nothing or as "0000-00-00". */
export function isKnownDate(date: DateInput): boolean {
  return !Number.isNaN(readDate(date).at);
}

export function birthDate(date: string | null | undefined): string {
  return isKnownDate(date) ? formatDate(date, AppConstants.dateFormat.mmddyyyy) : '';
}

/** Servers count in seconds. */
export function timeOf(seconds: unknown): number | undefined {
  return isBlank(seconds) ? undefined : Number(seconds) * 1000;
}

export function actionsOf(
  { swipeButtons = [] }: ActionableRecord,
  { privileges }: ListViewer,
): Pick<RowView, 'actions' | 'keepsRoom'> {
  const actions = swipeButtons.filter(
    ({ show, permission }) => show && (!permission || privileges.includes(permission)),
  );
  return { actions, keepsRoom: swipeButtons.length > 0 };
}
