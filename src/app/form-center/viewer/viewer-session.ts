import { Injectable, inject, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { InAppForm } from '../../core/session/in-app-form';
import { PartnerExit } from '../../core/session/partner-exit';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { openFormOf, returnPathOf } from './viewer-rules';
import type { OpenForm, ViewerState } from './viewer-state';

/** The form that the viewer holds, from its opening to where it leads. */
@Injectable()
export class ViewerSession {
  private readonly common = inject(CommonService);
  private readonly inAppForm = inject(InAppForm);
  private readonly partnerExit = inject(PartnerExit);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  private readonly current = signal<OpenForm | undefined>(undefined);

  readonly open = this.current.asReadonly();
  /** Stays on the page of a link or a partner launch once the form is done. */
  readonly applessFormWorkFlowCompletedMessage = signal('');
  /** The server knew of no submission when the form was opened. */
  isFirstSubmission = false;
  /** Whatever was started for the form ends with this. */
  readonly ended = new Subject<void>();

  begin(state: ViewerState): OpenForm {
    this.forget();
    this.inAppForm.closeInAppSession();
    this.applessFormWorkFlowCompletedMessage.set('');
    const partner = this.shared.automaticLinkedItems();
    const open = openFormOf(state, {
      hasApplessModel: this.settings.isEnableConfig(ConfigKeys.enableApplessModel),
      harbrookFlag: !!partner?.formId && partner.formType === AppConstants.staffFacing,
    });
    this.isFirstSubmission = false;
    this.current.set(open);
    return open;
  }

  /** Opened by a link of its own: its page is all there is. */
  isOfLink({ formSendMode }: OpenForm): boolean {
    return formSendMode === AppConstants.appless && !!this.shared.userData()?.appLessSession;
  }

  /** One submission is reported in several ways: the first report counts. */
  formRedirect(message?: string): void {
    const open = this.current();
    if (!open) return;
    if (this.settings.isAppLessHomeLoggedIn()) {
      this.redirectToAppLessHome(open.form.id ?? '', message);
      return;
    }
    if (this.isOfLink(open) || open.harbrookFlag) this.resetPage();
    else this.leaveFor(returnPathOf(open));
  }

  leaveFor(path: string): void {
    this.resetPage();
    this.common.redirectToPage(path);
  }

  resetPage(): void {
    const open = this.current();
    this.forget();
    if (open?.harbrookFlag) this.leavePartner();
  }

  leavePartner(): void {
    if (this.shared.automaticLinkedItems()?.formId) this.partnerExit.harbrookAppExit();
  }

  /** A report without a message is not the last: the server's own brings one. */
  private redirectToAppLessHome(id: number | string, message?: string): void {
    if (!message) return;
    this.shared.appLessHomeNext.next({ type: 'form', id, message, status: '' });
    this.leaveFor(`${RoutePaths.appLess}/home`);
  }

  private forget(): void {
    if (!this.current()) return;
    this.current.set(undefined);
    this.ended.next();
    this.inAppForm.closeInAppSession();
  }
}
