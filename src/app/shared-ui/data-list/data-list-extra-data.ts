import type { AppConstants } from '../../core/constants/app-constants';

/**
 * What a page tells its list, its grid and their empty-list message besides the rows. Pages hand
 * over a new record when something changes; a field changed in place is not seen.
 */
export interface DataListExtraData {
  /** "documents", "forms", "materials" or "delivery". */
  type?: string;
  /** Of forms: which worklist this is. */
  formType?: (typeof AppConstants.formTypes)[keyof typeof AppConstants.formTypes] | (string & {});
  /** The field by which rows are known again; every row has it. */
  trackBy?: string;
  /** Picture of the grid's tiles, below the assets folder. */
  image?: string;
  /** The page knows that there is nothing to show; false while it loads. */
  showNoDataMessage?: boolean;
  /** The rows could not be fetched, so the message must not say that there are none. */
  isFailed?: boolean;
  /** What the user searches for. */
  search?: { text?: string; date?: string };
}

/** A tap on a row, on its Sync button or on one of its actions. */
export interface DataListEvent<Row> {
  /** "click", "sync" or the `action` of a `RowActionButton`. */
  action: string;
  item: Row;
  /** Position in the page's list. */
  index: number;
}
