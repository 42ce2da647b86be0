/*
 * Prepares a request from the data that a partner system launched the app with. The launch is
 * first checked against what the document type asks for; a problem ends the preparation before
 * anything is stored. Otherwise the people go to the shared choices and the file to the held
 * document, and the site's registration id is requested without waiting for it.
 */
import { Injectable, inject } from '@angular/core';
import { partnerTexts } from '../../core/config/message-texts';
import { isBlank, isPresent } from '../../core/helpers/blank';
import type { PartnerContext } from '../../core/state/partner-context';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { afterLastDot } from '../files/file-rules';
import type { ChosenPerson } from '../records';
import { ChosenPeople } from './chosen-people';
import { HeldDocument } from './held-document';
import { PersonIntake } from './person-intake';
import { RequestDraft } from './request-draft';
import type { PeopleFlags } from './source-rules';

interface DocumentLaunch extends PartnerContext {
  recipients?: ChosenPerson;
  associate?: ChosenPerson;
  fileDetails?: { name?: string; folder?: string };
}

/** What the launch lacks for this type, as a message; empty when it names nobody at all. */
export function checkHarbrookValidations(
  type: PeopleFlags,
  { recipients, associate, patientMrn, patientGuid, fileDetails }: DocumentLaunch,
): string | undefined {
  // Either identifier is enough to count as a patient.
  const hasPatient = isPresent(patientMrn) || isPresent(patientGuid);
  if (type.allowRecipientRoles && isBlank(recipients?.id)) {
    return partnerTexts.autoLinkRecipientError;
  }
  if (
    (type.allowAssociateRoles && isBlank(associate?.id)) ||
    (type.allowAssociatePatient && !hasPatient)
  ) {
    return partnerTexts.autoLinkAssociateError;
  }
  // Reached with nobody named only if the type asks for none of the three, since the checks above
  // return first.
  if (!hasPatient && isBlank(recipients?.id) && isBlank(associate?.id)) return '';
  return fileDetails?.name ? undefined : partnerTexts.fileDetailsError;
}

/** A partner system names the type, the file and the people, so nothing is left to choose. */
@Injectable()
export class PartnerRequest {
  private readonly common = inject(CommonService);
  private readonly draft = inject(RequestDraft);
  private readonly held = inject(HeldDocument);
  private readonly intake = inject(PersonIntake);
  private readonly overlay = inject(BusyOverlay);
  private readonly people = inject(ChosenPeople);
  private readonly shared = inject(SharedService);

  /** Whether the request can be uploaded now. */
  prepare(): boolean {
    const launch = (this.shared.automaticLinkedItems() ?? {}) as DocumentLaunch;
    const problem = checkHarbrookValidations(this.draft.documentType, launch);
    // An empty string is a problem too: it stops the request, but without a message. Only
    // undefined lets it go on.
    if (problem !== undefined) {
      this.overlay.endStart('partner');
      if (problem) this.common.showMessage(problem);
      return false;
    }
    this.takePeople(launch);
    const { name = '', folder = '' } = launch.fileDetails ?? {};
    const extension = afterLastDot(name);
    // The held document uses a folder file's name as it is, so the extension is cut off here. Only
    // the last one goes: 'plan.v2.pdf' becomes 'plan.v2'.
    this.held.takeFolderFile({
      name: name.replace(/\.[^.]*$/, ''),
      type: extension,
      fileType: extension,
      path: `/${folder}`,
    });
    return true;
  }

  private takePeople(launch: DocumentLaunch): void {
    const type = this.draft.documentType;
    // Copies, because the registration id is later written onto the person and would otherwise end
    // up in the launch data.
    const [patient, recipient, associate] = [
      launch.patient,
      launch.recipients,
      launch.associate,
    ].map((person): ChosenPerson | undefined => person && { ...person });
    // A person whom the type does not ask for becomes false here and is skipped by the loop.
    const named = [
      ['recipient', type.allowRecipientRoles && recipient],
      ['associate', type.allowAssociateRoles && associate],
      ['patient', type.allowAssociatePatient && patient],
    ] as const;
    for (const [kind, person] of named) {
      if (person) this.people.choose(kind, person, person.displayName ?? '');
    }
    // Set before the fetch, which reads it at once to know whom to note the id on. The type's
    // flags play no part in this order: patient, then recipient, then associate.
    this.people.selectedRecipient = [patient, recipient, associate].find(isPresent);
    void this.intake.fetchSiteRegistrationId(this.people.selectedRecipient?.siteId);
  }
}
