import { Component, computed, input } from '@angular/core';
import { TextParams } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { LoadFailureComponent } from '../load-failure/load-failure-component';
import { NearEndDirective } from '../long-list/near-end-directive';
import { SkeletonLoaderComponent } from '../skeleton-loader/skeleton-loader-component';
import { PagedList } from './paged-list';

export type ShownList = Pick<
  PagedList<unknown, unknown>,
  'rows' | 'status' | 'pageCount' | 'isEmpty' | 'loadMore' | 'retry'
>;

/**
 * Goes under the rows of a `PagedList`: shows that it loads, is empty, has failed or has ended, and
 * asks for the next page. Content between its tags takes the place of `emptyText`.
 */
@Component({
  selector: 'app-list-state',
  imports: [LoadFailureComponent, NearEndDirective, SkeletonLoaderComponent, TranslatePipe],
  templateUrl: './list-state-component.html',
  styleUrl: './list-state-component.scss',
})
export class ListStateComponent {
  readonly list = input.required<ShownList>();
  /** A translation key or a finished text. */
  readonly emptyText = input('MESSAGES.NO_ITEM_FOUND');
  readonly emptyParams = input<TextParams>();
  readonly skeletonCount = input(5);
  readonly skeletonAvatar = input(false);
  /** Off for lists whose next page comes only with a tap on the button. */
  readonly loadsOnScroll = input(true);

  protected readonly view = computed(() => {
    const list = this.list();
    const status = list.status();
    if (list.isEmpty()) return 'empty';
    if (status === 'loading' || status === 'refreshing') {
      return list.rows().length === 0 ? 'skeleton' : 'nothing';
    }
    if (status === 'loadingMore') return 'more';
    // Under a list of one page the end is plain to see.
    if (status === 'ended') return list.pageCount() > 1 ? 'ended' : 'nothing';
    return status;
  });
  protected readonly isLoadingMore = computed(() => this.list().status() === 'loadingMore');
}
