/*
 * Closes the filing of a document that is complete without a signature: it starts the copy to the
 * outgoing folder if the integration check allows it, sends the notifications, tells the user and
 * leaves the page. The copy runs beside the other steps and records its own activity once it has
 * succeeded. What was chosen and held on the earlier pages is read from injected state, while the
 * request, its description and the filing details come in as arguments.
 */
import { Injectable, inject } from '@angular/core';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { PartnerExit } from '../../core/session/partner-exit';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import type { SignatureRequest } from '../records';
import { ChosenPeople } from '../select-document/chosen-people';
import { HeldDocument } from '../select-document/held-document';
import { FilingCenterCopy } from './filing-center-copy';
import type { Description } from './meta-data';
import { RequestActivities } from './request-activities';
import { SignNotification } from './sign-notification';

/**
 * The folder counts only when the check has succeeded.
 */
export interface Filing {
  /** Empty when none is known. */
  folder: string;
  siteId: number;
  /** What the integration check answered, if one was made. */
  externalIdentityDetails?: { success?: boolean };
}

/** Finishes a request that needs no signature. */
@Injectable()
export class FilingExit {
  private readonly activities = inject(RequestActivities);
  private readonly common = inject(CommonService);
  private readonly copies = inject(FilingCenterCopy);
  private readonly held = inject(HeldDocument);
  private readonly nav = inject(NavController);
  private readonly notification = inject(SignNotification);
  private readonly overlay = inject(BusyOverlay);
  private readonly partnerExit = inject(PartnerExit);
  private readonly people = inject(ChosenPeople);
  private readonly shared = inject(SharedService);

  async finish(request: SignatureRequest, sent: Description, filing: Filing): Promise<void> {
    const { externalIdentityDetails: check } = filing;
    // A check that was never made goes the same way as one that failed: no copy, and an error
    // activity. A successful check with an empty folder leads to neither.
    if (!check?.success) {
      this.activities.track(
        ActivityNames.copiedSignedSignatureToFilingCenterError,
        ActivityNames.copiedSignedSignatureToFilingCenterErrorDes,
        { reason: JSON.stringify(check), documentId: request.id },
        { linkageId: this.held.documentDisplayText() },
      );
    } else if (filing.folder) {
      // Not awaited, so the message and the way off the page don't wait for the copy. That is
      // possible because the copy service answers false instead of rejecting.
      void this.copy(request, sent, filing);
    }
    this.obtainSignPollingData(request, sent);
    this.common.showMessage('SUCCESS_MESSAGES.SUBMITTED_DOCUMENT');
    this.activities.track(
      ActivityNames.signedSignatureRequest,
      ActivityNames.signedSignatureReqDes,
      { documentName: this.held.documentName() },
      { linkageId: undefined },
    );
    if (this.shared.automaticLinkedItems()) {
      // No document page follows that would lower the launch's overlay and end its session.
      this.partnerExit.harbrookAppExit();
    } else {
      // On a page that stays filled in, the next patient's document would begin with this one.
      await this.nav.navigateBack(`${RoutePaths.documentCenter}/pending-documents`);
    }
  }

  private async copy(request: SignatureRequest, sent: Description, filing: Filing): Promise<void> {
    const { type, admissionId } = sent;
    // The patient is an empty object when nobody was chosen, hence the defaults, since the copy
    // request needs both names as strings.
    const { firstName = '', lastName = '' } = sent.prepopulationInformation.patient;
    const isCopied = await this.overlay.during(
      this.copies.copy({
        request,
        isSigned: false,
        typeName: type.name,
        patientName: { firstName, lastName },
        folder: filing.folder,
        siteId: filing.siteId,
        admissionId,
      }),
    );
    // A failed copy ends here without a message or an activity, as the user has by then been told
    // that the document was submitted.
    if (!isCopied) return;
    this.activities.track(
      ActivityNames.sendDocument,
      ActivityNames.submitDocumentDes,
      {
        documentName: this.held.documentName(),
        status: request.signatureStatus,
        sendDocumentWithoutSignature: type.sendDocumentWithoutSignature,
        obtainSignature: type.obtainSignature,
        personalSignature: this.people.allowPersonalSignature(),
      },
      { type: `${ActivityNames.signatureRequest} - ${request.signatureStatus}` },
    );
  }

  private obtainSignPollingData(request: SignatureRequest, { type, recipient }: Description): void {
    // A magic link takes precedence over the recipient. Otherwise the user is named only if the
    // type allows recipient roles and there is a recipient, and in all other cases the spread adds
    // no key. The recipient comes from the description, so where a contact has taken the patient's
    // place, the id is the contact's.
    const isLink = this.people.interactionMethod() === AppConstants.magicLink;
    this.notification.send({
      request,
      notify: {
        users: type.notifyOnSubmitSignatureUsers?.split(','),
        roles: type.notifyOnSubmitSignatureRoles?.split(','),
      },
      signed: true,
      ...(isLink
        ? { workflow: AppConstants.appless }
        : type.allowRecipientRoles && recipient && { user: recipient.id }),
    });
  }
}
