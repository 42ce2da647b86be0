/*
 * Takes a signer's filled fields from the confirmation to the server and on to what follows.
 * `presentResignActionSheet` asks for the confirmation and calls `submitDocument`, which builds
 * the signed document from the request and fields in `SigningStore` and sends it through
 * `SingleSending`. A reply leads to `finish`, or to `handBack` when the values are only kept; a
 * failure goes to `refused` and ends there. The request as it stood before sending is carried
 * along beside the reply, because the copy and the notification need both.
 */
import { Injectable, inject } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { map } from 'rxjs';
import { messageTexts } from '../../core/config/message-texts';
import { ActivityNames } from '../../core/constants/activity-names';
import { signatureStatus } from '../../core/constants/signature-status';
import type { SignedDocument } from '../../core/graphql/graphql-requests';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { toNumberArray } from '../../core/helpers/lists';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import { SignNotification, type SignatureRequest } from '../../document-center';
import { SavedSignature } from '../filling/saved-signature';
import { DocumentActivities } from '../page/document-activities';
import { PageExits } from '../page/page-exits';
import { refusalText, showFailure } from '../page/refusal-text';
import { SingleSending } from '../page/single-sending';
import { SignedCopy } from './signed-copy';
import { checkEveryFieldAsGroupBox, signedDocument } from './signed-document';
import { awaitingConfirmation } from './signing-progress';
import { SigningStore } from './signing-store';
import { notifiedOfSubmission } from './who-is-notified';

/** The refusals that end the signing, known by the server's words. */
const closingRefusals = [
  {
    words: 'ERROR_MESSAGES.DOCUMENT_ALREADY_SUBMIT',
    message: 'SUCCESS_MESSAGES.APPLESS_DOCUMENT_SUBMIT_SUCCESS',
    description: ActivityNames.applessFailedSubmit,
  },
  {
    words: 'ERROR_MESSAGES.DOCUMENT_ALREADY_CANCELED',
    message: 'ERROR_MESSAGES.APPLESS_CANCELED_DOCUMENT',
    description: ActivityNames.applessCanceldDocumentSubmit,
  },
];

/** Confirming, signing anew and submitting. */
@Injectable()
export class Submission {
  private readonly activities = inject(DocumentActivities);
  private readonly common = inject(CommonService);
  private readonly copy = inject(SignedCopy);
  private readonly exits = inject(PageExits);
  private readonly failures = inject(Failures);
  private readonly graphql = inject(GraphqlService);
  private readonly notification = inject(SignNotification);
  private readonly sending = inject(SingleSending);
  private readonly sheets = inject(ActionSheetController);
  private readonly signatures = inject(SavedSignature);
  private readonly store = inject(SigningStore);
  private readonly texts = inject(TextService);

  readonly presentResignActionSheet = oneAtATime(async () => {
    this.store.progress.update(awaitingConfirmation);
    const text = (key: string) => this.texts.translate(key);
    const sheet = await this.sheets.create({
      mode: 'ios',
      header: text('MESSAGES.NOT_SENT_YET'),
      buttons: [
        { text: text('BUTTONS.CONFIRM_SIGNATURE'), role: 'confirm', cssClass: 'main-action' },
        { text: text('BUTTONS.KEEP_EDITING'), role: 'cancel' },
      ],
    });
    // Subscribed before `present()`, so that a dismissal right after the sheet appears cannot be
    // missed.
    const closed = sheet.onWillDismiss();
    await sheet.present();
    // Dismissing the sheet by a tap outside it counts like the cancel button: nothing is sent, and
    // the store looks for the next step.
    if ((await closed).role !== 'confirm') return this.store.findNext(false);
    // Read after the sheet has closed, so the state at the moment of confirming decides, not the
    // one at opening.
    const isHandedBack = this.store.isHandedBack();
    await this.submitDocument(isHandedBack, checkEveryFieldAsGroupBox(this.store.fields()));
  });

  reSignDocument(): void {
    // Switched off before the store starts the new signing; `handBack` sets it again from the
    // request's type.
    this.signatures.enableSaveSignWorkFlow(false);
    this.store.reSign();
  }

  /** With `isHandedBack` the values are only kept, and the representative submits them. */
  readonly submitDocument = oneAtATime(async (isHandedBack: boolean, allGroupBoxes: boolean) => {
    const { userId, uploadsUrl } = this.store;
    const request = this.store.documentInfo();
    // Without a loaded request there is nothing to sign, and the call ends silently.
    if (!request) return;
    const { submitsOnly } = this.store.role();
    // Handed back with `submitsOnly` false gives false, so the values are only kept. Handed back
    // with `submitsOnly` true gives true: the values were confirmed earlier, and this call submits
    // them. When not handed back it is true in either case.
    const isFinal = !isHandedBack || submitsOnly;
    const submitting = { userId, isFinal, allGroupBoxes, submitsOnly, uploadsUrl };
    const document = signedDocument(request, this.store.fields(), submitting);
    const reply = await this.sign(request, document);
    // `sign` has already dealt with a failure; an empty reply also stops here, so neither ending
    // runs without a request from the server.
    if (!reply) return;
    if (isFinal) await this.finish(request, reply);
    else this.handBack(request);
  });

  private async sign(request: SignatureRequest, document: SignedDocument) {
    const call = this.graphql.signDocument<SignatureRequest | null>(document, untold);
    // Unwraps the mutation's result, so the rest of the class handles a plain request or null.
    const reply = call.pipe(map(({ data }) => data.signDocument));
    // What was signed in another tab has been told from there.
    const findDone = async (inDoubt: boolean) => (inDoubt ? this.store.fetchIfDone() : undefined);
    try {
      // The `await` is needed: returning the bare promise would let a rejection pass by the
      // `catch` below.
      return await this.sending.send(document, reply, findDone);
    } catch (error) {
      this.refused(request, error);
      return undefined;
    }
  }

  private refused(request: SignatureRequest, error: unknown): void {
    const { signatureRequestFailure: name, signatureRequestFailureDes } = ActivityNames;
    // The server's words are compared as translated text, so a match needs exactly the same
    // wording in the language in use. A refusal that differs by one character is treated as an
    // ordinary failure.
    const closing = closingRefusals.find(
      ({ words }) => this.texts.translate(words) === refusalText(error),
    );
    if (!closing) {
      // An ordinary failure leaves `completedMessage` alone, so the page stays open and the signer
      // can go on.
      this.track(name, signatureRequestFailureDes, request);
      return showFailure(this.failures, error);
    }
    // Setting this message closes the page: it counts as closed from then on and no longer reports
    // unsaved input.
    this.exits.completedMessage.set(closing.message);
    const flow = this.exits.applessDocumentWorkflow ? ActivityNames.applessFlow : '';
    this.track(name + flow, closing.description, request);
  }

  private handBack(request: SignatureRequest): void {
    // Tracked and announced from the request, since the reply matters only to `finish`.
    this.track(ActivityNames.finishSigning, ActivityNames.finishSigningDes, request);
    if (!this.exits.isPartnerLaunch)
      this.common.showMessage(messageTexts.confirmSignatureRequestPatient, { isFailure: false });
    this.signatures.enableSaveSignWorkFlow(request.type.allowPendingApproveSignature);
    this.store.confirmed();
  }

  private finish(request: SignatureRequest, reply: SignatureRequest) {
    // Called with both versions before the store takes over the reply; the result is passed to
    // `afterSubmit` at the end.
    const filed = this.copy.file(request, reply);
    // Judged by the reply: the same submission can complete the request or leave it waiting for
    // another person.
    const isComplete = reply.signatureStatus === signatureStatus.signatureSignedStatus;
    this.store.submitted(reply);
    this.announce(request, reply, isComplete);
    this.track(ActivityNames.signedSignatureRequest, ActivityNames.sentSignedDocDes, request);
    const { applessDocumentWorkflow, isLinkHome } = this.exits;
    // The thanks take the place of a link's document.
    if (this.sending.lacksChanges) {
      // This message goes before the usual thanks, and appears even for a link or an appless
      // workflow, where the thanks are left out.
      this.common.showMessage('ERROR_MESSAGES.SENT_WITHOUT_CHANGES');
    } else if (!isLinkHome && !applessDocumentWorkflow) {
      this.common.showMessage(
        isComplete
          ? 'SUCCESS_MESSAGES.SUBMITTED_SIGNED_DOCUMENT'
          : 'SUCCESS_MESSAGES.SENT_DOCUMENT_TO_RECIPIENT',
      );
    }
    if (!isLinkHome && isComplete) {
      const data = { actualFileName: request.type.name };
      this.activities.track(ActivityNames.confirmSubmit, ActivityNames.representiveConfirm, data);
    }
    // Returned so that `submitDocument` stays pending until the exit has finished.
    return this.exits.afterSubmit(Number(request.id), filed);
  }

  private announce(request: SignatureRequest, reply: SignatureRequest, signed: boolean): void {
    // A completed request whose type allows pending approval sends no notification from here.
    if (signed && reply.type?.allowPendingApproveSignature) return;
    // A copy, so that marking it unread does not alter the reply the store has just received.
    const unread: SignatureRequest = { ...reply, isRead: false };
    this.notification.send({
      request: unread,
      notify: {
        users: toNumberArray(reply.notifyOnSubmitSignatureUsers),
        roles: toNumberArray(reply.notifyOnSubmitSignatureRoles),
      },
      previousSignatureStatus: request.signatureStatus,
      documentId: reply.id,
      signatureStatus: reply.signatureStatus,
      signedOn: reply.signedOn,
      signed,
      user: notifiedOfSubmission(request, reply),
    });
  }

  private track(name: string, description: string, { displayText }: SignatureRequest): void {
    // The document's name goes along twice, within the data and as an argument of its own.
    this.activities.track(name, description, { documentName: displayText.text }, displayText.text);
  }
}
