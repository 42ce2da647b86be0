import { Component, OnInit, input } from '@angular/core';
import { SkeletonType } from '../../core/constants/enumerations';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** Stands where rows or messages will be. */
@Component({
  selector: 'app-skeleton-loader',
  imports: [TranslatePipe],
  templateUrl: './skeleton-loader-component.html',
  styleUrl: './skeleton-loader-component.scss',
})
export class SkeletonLoaderComponent implements OnInit {
  /** Read once. */
  readonly count = input(1);
  readonly type = input<SkeletonType>(SkeletonType.LIST);
  readonly avatar = input(false);
  /** One bar each, in percent of the row. */
  readonly skeletonWidths = input<readonly number[]>([80, 60, 40]);

  protected readonly SkeletonType = SkeletonType;
  protected blocks: readonly number[] = [];

  ngOnInit(): void {
    this.blocks = Array.from({ length: this.count() }, (_, index) => index);
  }
}
