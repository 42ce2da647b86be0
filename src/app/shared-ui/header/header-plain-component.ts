import {
  Component,
  ElementRef,
  OnInit,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { ActivityService } from '../../core/activity/activity-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';

/** The bar above modals and above pages without the side menu. */
@Component({
  selector: 'app-header-plain',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './header-plain-component.html',
  styleUrl: './header-plain-component.scss',
})
export class HeaderPlainComponent implements OnInit {
  /** A translation key or a finished text. */
  readonly headerTitle = input('');
  readonly customClass = input('');
  /** Any other text shows no button. */
  readonly type = input<'leftCloseButton' | 'rightCloseIcon' | (string & {})>('leftCloseButton');
  readonly showButton = input(true);
  // Nothing below this element fires the browser's own event of that name.
  // eslint-disable-next-line @angular-eslint/no-output-native
  readonly close = output();

  private readonly activity = inject(ActivityService);
  private readonly title = viewChild.required<ElementRef<HTMLElement>>('title');

  /** While it is touched, a long title shows no ellipsis and can be moved sideways. */
  protected readonly isTitleScrollable = signal(false);

  constructor() {
    addIcons({ close });
  }

  ngOnInit(): void {
    this.activity.pageAccess(this.headerTitle());
  }

  protected goBack(): void {
    this.close.emit();
  }

  protected makeTitleScrollable(): void {
    this.isTitleScrollable.set(true);
  }

  protected settle(): void {
    this.title().nativeElement.scrollLeft = 0;
    this.isTitleScrollable.set(false);
  }

  protected moveSideways(event: WheelEvent): void {
    this.isTitleScrollable.set(true);
    this.title().nativeElement.scrollLeft += event.deltaY;
  }
}
