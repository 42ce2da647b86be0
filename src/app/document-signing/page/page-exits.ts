import { DOCUMENT, Injectable, computed, inject, signal } from '@angular/core';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { isPresent } from '../../core/helpers/blank';
import { PartnerExit } from '../../core/session/partner-exit';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { lossOfInput } from '../../core/unsent/unsaved-input';

const documentCenter = '/document-center';
const pendingList = `${documentCenter}/pending-documents`;
const linkHome = `${RoutePaths.appLess}/home`;
const submittedByLink = 'SUCCESS_MESSAGES.APPLESS_DOCUMENT_SUBMIT_SUCCESS';

/** Worklists open the page without changing the URL, so it still names the list. */
function worklistBehind(path: string): string {
  const list = /\/(pending|completed|archived)-documents$/.exec(path);
  return documentCenter + (list?.[0] ?? '');
}

/** The ways off the page: in the app, from a link, and in a partner's launch. */
@Injectable()
export class PageExits {
  private readonly common = inject(CommonService);
  private readonly graphql = inject(GraphqlService);
  private readonly location = inject(DOCUMENT).location;
  private readonly navCtrl = inject(NavController);
  private readonly partnerExit = inject(PartnerExit);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);
  private readonly texts = inject(TextService);

  /** The key of the text that takes the document's place. */
  readonly completedMessage = signal('');

  readonly isLinkHome = this.tenant.isAppLessHomeLoggedIn();
  /** Opened by the document's own link. */
  readonly applessDocumentWorkflow =
    !this.isLinkHome &&
    Boolean(
      this.shared.applessDocumentId() ||
      sessionStorage.getItem(storageKeys.applessDocTokenVerified),
    );

  /** There is no way back into the app then, so the header goes too. */
  readonly applessDocumentWorkFlowComplete = computed(
    () => this.applessDocumentWorkflow && Boolean(this.completedMessage()),
  );

  /** Whoever came by a link has no other page, so this one tells how things go on. */
  readonly isSubmittedByLink = computed(
    () => this.applessDocumentWorkflow && this.completedMessage() === submittedByLink,
  );
  readonly clinic = computed(() => this.shared.userData()?.tenantName);

  get isPartnerLaunch(): boolean {
    return isPresent(this.shared.automaticLinkedItems());
  }

  /** For a signer whose values would be lost. */
  askToStopSigning(): Promise<boolean> {
    return this.questions.ask(lossOfInput);
  }

  navigateToBack(): void {
    if (this.isLinkHome) this.common.redirectToPage(linkHome);
    else if (this.isPartnerLaunch) this.common.redirectToPage(`${documentCenter}/select-document`);
    else this.common.redirectToPage(worklistBehind(this.location.pathname));
  }

  /** From placing fields, back to the choice of the document and its people. */
  toRequest(): void {
    this.navCtrl.back();
  }

  /** In a partner's launch the pending list opens the request at once. */
  afterSend(documentId: number): void {
    if (this.isPartnerLaunch) {
      this.shared.automaticLinkedItems.update((context) => ({ ...context, documentId }));
    }
    // Back would place the fields of a sent request once more.
    void this.navCtrl.navigateBack(pendingList, { replaceUrl: true });
  }

  /** @param filed the session must last until the copy is in the filing center */
  async afterSubmit(id: number, filed: Promise<void>): Promise<void> {
    const message = this.texts.translate(submittedByLink);
    if (this.isLinkHome) {
      this.shared.appLessHomeNext.next({ type: 'document', id, message, status: '' });
      this.common.redirectToPage(linkHome);
    } else if (this.applessDocumentWorkflow) {
      this.completedMessage.set(submittedByLink);
      await filed;
      this.graphql.expireToken().subscribe({ error: () => undefined });
      // The servers refuse activity reports that come after it. Without a token, no session is left
      // for such a refusal to end, and the thanks stay on the screen.
      this.shared.userData.update((user) => user && { ...user, authenticationToken: '' });
    } else if (this.isPartnerLaunch) {
      this.completedMessage.set('SUCCESS_MESSAGES.HARBROOK_WORKFLOW_SUCCESS');
      await filed;
      this.partnerExit.harbrookAppExit();
    } else if (this.tenant.isEnableConfig(ConfigKeys.signatureServerside)) {
      this.common.redirectToPage(pendingList);
    }
  }
}
