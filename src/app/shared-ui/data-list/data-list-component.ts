/*
 * Shows a page's rows and tells the page what the user does with them. What the rows have in
 * common, such as type, viewer and connection, is gathered in one context signal, and each row
 * works out its view from its record and that context. When the page hands over a new array, an
 * effect asks the servers about uploaded drafts that may still change. The answers go into the
 * page's own records, after which the context is renewed so that the rows see them.
 */
import {
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { logError } from '../../core/http/log-error';
import { SharedService } from '../../core/state/shared-service';
import { TextService } from '../../core/ui/text-service';
import { identityOf } from '../list-identity/identity-of';
import { NearEndDirective } from '../long-list/near-end-directive';
import { RowWindow } from '../long-list/row-window';
import { ShowMessageComponent } from '../show-message/show-message-component';
import { SkeletonLoaderComponent } from '../skeleton-loader/skeleton-loader-component';
import type { DataListEvent, DataListExtraData } from './data-list-extra-data';
import { DataRowComponent } from './data-row-component';
import { DraftStatuses, UploadedForm } from './draft-statuses';
import { ListContext, rowIds } from './list-row';
import { listViewer } from './list-viewer';

/**
 * The rows of the document, form, education and delivery lists. The page owns them: it gives a new
 * array when one changes, with a new record for each changed row and the old ones for all others.
 */
@Component({
  selector: 'app-data-list',
  imports: [DataRowComponent, NearEndDirective, ShowMessageComponent, SkeletonLoaderComponent],
  templateUrl: './data-list-component.html',
  styleUrl: './data-list-component.scss',
  host: {
    '(window:online)': 'isOnline.set(true)',
    '(window:offline)': 'isOnline.set(false)',
  },
})
export class DataListComponent<Row extends object> {
  readonly extraData = input<DataListExtraData>({});
  readonly listData = input<readonly Row[]>();
  readonly itemBtnClick = output<DataListEvent<Row>>();

  private readonly drafts = inject(DraftStatuses);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  protected readonly isOnline = signal(navigator.onLine);
  protected readonly statusLoading = signal(false);
  /** Statuses are written into the page's own records, which nothing but this tells the rows. */
  private readonly statusesChanged = signal({});

  protected readonly window = new RowWindow(this.listData, (row) => this.identity(row));
  protected readonly idStart = computed(() => rowIds[this.extraData().type ?? '']);
  /**
   * Only an empty array without the page's word that there is nothing counts as loading; a missing
   * list does not.
   */
  protected readonly isLoading = computed(
    () => this.listData()?.length === 0 && !this.extraData().showNoDataMessage,
  );

  private readonly viewer = computed(() =>
    listViewer(this.shared.userData(), this.shared.userPermissions()),
  );
  /**
   * These two are signals of their own so that new extra data with the same values leaves the
   * context, and with it the rows, alone.
   */
  private readonly type = computed(() => this.extraData().type);
  private readonly formType = computed(() => this.extraData().formType);
  protected readonly context = computed<ListContext>(() => {
    // Read only to make the context depend on it.
    this.statusesChanged();
    return {
      type: this.type(),
      formType: this.formType(),
      viewer: this.viewer(),
      offline: { isOnline: this.isOnline(), statusLoading: this.statusLoading() },
      translate: (key) => this.texts.translate(key),
    };
  });

  constructor() {
    effect(() => {
      const rows = this.listData();
      // Signals read on the way must not trigger the effect, which is to run again for new rows
      // only.
      untracked(() => void this.refreshStatuses(rows ?? []));
    });
  }

  protected identity(row: Row): unknown {
    return identityOf(row, this.extraData().trackBy);
  }

  private async refreshStatuses(rows: readonly UploadedForm[]): Promise<void> {
    const forms = this.drafts.unsettled(rows);
    if (!navigator.onLine || forms.length === 0) return;
    this.statusLoading.set(true);
    try {
      await this.drafts.refresh(forms);
      // A new object differs from the last one, so each set renews the context.
      this.statusesChanged.set({});
    } catch (error) {
      // A failed request leaves the records as they were, and the list goes on showing them.
      logError(error);
    } finally {
      this.statusLoading.set(false);
    }
  }
}
