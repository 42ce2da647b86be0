/*
 * Shows how far an opened link has come and starts the way that fits its kind. A token link goes
 * to TokenEntrance, a notification link to HomeEntrance, and a broken one ends at once with a
 * text. The component provides these services itself, so the entrances, the identity check and the
 * template share one OpenedLink. The template follows their signals: the identity form while it is
 * asked for, else the current text, with a retry button where one is allowed.
 */
import { Component, DOCUMENT, computed, inject } from '@angular/core';
import { accountLogoUrl } from '../../core/config/account-logo';
import { takeLogoutMessage } from '../../core/session/logout-message';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { IdentityCheck } from '../identity/identity-check';
import { IdentityForm } from '../identity/identity-form';
import { tokenFlows } from '../link/flows';
import { LinkActivities } from '../link/link-activities';
import { OpenedLink } from '../link/opened-link';
import { HomeEntrance } from './home-entrance';
import { TokenEntrance } from './token-entrance';

/** Where every link from a mail or text message lands. */
@Component({
  selector: 'app-verify-appless',
  imports: [HeaderComponent, IdentityForm, TranslatePipe],
  providers: [HomeEntrance, IdentityCheck, LinkActivities, OpenedLink, TokenEntrance],
  template: `
    @if (!isCampaignForm) {
      <app-header [headerTitle]="clinicName()" [hideSocketButton]="true" [hideHelpButton]="true" />
    }
    <main>
      @if (check.verificationMobilePopupShow()) {
        <app-identity-form [subTitle]="subTitle" [logo]="logo()" />
      } @else if (opened.verificationMessage(); as text) {
        <div class="notice">
          <div [attr.role]="opened.isDeadEnd() ? 'alert' : 'status'">
            <p>{{ text | translate }}</p>
            @if (unsent; as count) {
              <p>{{ 'MESSAGES.MESSAGES_NOT_SENT' | translate: { count } }}</p>
            }
          </div>
          @if (opened.mayRetry()) {
            <button type="button" class="retry" (click)="location.reload()">
              {{ 'BUTTONS.RETRY' | translate }}
            </button>
          }
        </div>
      }
    </main>
  `,
  styleUrl: '../link-page.scss',
})
export class VerifyApplessPage {
  protected readonly check = inject(IdentityCheck);
  /**
   * Has to stand above the fields that read the link, as they are initialised in this order.
   */
  protected readonly opened = inject(OpenedLink);
  private readonly user = inject(SharedService).userData;
  private readonly link = this.opened.link;

  protected readonly location = inject(DOCUMENT).location;
  /** Patients know their clinic, but may never have heard of the app. */
  protected readonly clinicName = computed(
    () => this.opened.clinic().tenantName || this.user()?.tenantName || 'TITLES.VERIFY_APPLESS',
  );
  /**
   * Only null or undefined passes on to the user's tenant and then to an empty id, whereas the
   * name above also skips an empty text.
   */
  protected readonly logo = computed(() =>
    accountLogoUrl(this.opened.clinic().tenantId ?? this.user()?.tenantId ?? ''),
  );
  /**
   * The kind is tested first because the mark belongs to token links. Such a form is shown without
   * the header.
   */
  protected readonly isCampaignForm = this.link.kind === 'token' && this.link.isCampaignForm;
  protected readonly subTitle =
    this.link.kind === 'token' ? tokenFlows[this.link.flow].subTitle : undefined;

  /** Messages that were lost with the session that ended here. */
  protected readonly unsent = this.link.kind === 'broken' && takeLogoutMessage()?.unsent;

  /**
   * Each entrance is injected only in its own branch, so a link creates just the one it needs.
   * Neither is awaited: what becomes of it reaches the page through the shared signals.
   */
  constructor() {
    inject(SharedService).disableSideMenu.set(true);
    if (this.link.kind === 'token') {
      void inject(TokenEntrance).oldAppLessFlow(this.link);
    } else if (this.link.kind === 'notification') {
      void inject(HomeEntrance).begin(this.link);
    } else {
      // No entrance runs for a broken link, so the overlay has to be ended here or it could cover
      // the text.
      inject(BusyOverlay).endStart('session');
      inject(LinkActivities).trackBrokenLink();
      this.opened.endWith('MESSAGES.APPLESS_PAGE_INFO');
    }
  }
}
