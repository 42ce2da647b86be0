/*
 * Runs the dialogs in which the sender picks people, an admission and the recipients of copies,
 * and writes each result into the shared choices. A picked person goes through the person intake,
 * which also settles sites and locks; an admission is stored here directly. Closing the person or
 * admission dialog without a result leaves the choices as they were. Before copies can be chosen,
 * the required fields are checked.
 */
import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { AdmissionChoice } from '../../core/people/admission-choice';
import { CommonService } from '../../core/ui/common-service';
import { DocumentChoosers } from '../choosers/document-choosers';
import { FileIntake } from '../files/file-intake';
import { RecipientPickers } from '../recipient-pickers/recipient-pickers';
import type { ChosenPerson } from '../records';
import { ChosenPeople, type Choice } from './chosen-people';
import { HeldDocument } from './held-document';
import { PersonIntake } from './person-intake';
import { caregiverIdOf, chartOwner, userIdOf, validationForRecipients } from './person-rules';
import { RequestDraft } from './request-draft';
import type { PersonKind } from './source-rules';

/** Opens the choosers of people and of the admission, and takes their results. */
@Injectable()
export class PeopleChoosers {
  private readonly admissions = inject(AdmissionChoice);
  private readonly common = inject(CommonService);
  private readonly draft = inject(RequestDraft);
  private readonly held = inject(HeldDocument);
  private readonly intake = inject(PersonIntake);
  private readonly modals = inject(DocumentChoosers);
  private readonly people = inject(ChosenPeople);
  private readonly pickers = inject(RecipientPickers);
  private readonly problems = inject(FileIntake);

  /** @param afterChoice not called when the chooser closes without one */
  readonly chooseFromModal = oneAtATime(async (kind: PersonKind, afterChoice?: () => void) => {
    this.problems.closeRefusals();
    const { people } = this;
    const { documentType } = this.draft;
    // The patient and the admission narrow the chooser only for a type that associates a patient;
    // otherwise it gets an empty admission id and no patient.
    const byPatient = documentType.allowAssociatePatient;
    const result = await this.modals.choosePerson({
      recipientType: kind,
      documentType,
      sites: people.selectedSite,
      admissionId: (byPatient && people.admissionId()) || '',
      selectedAssociatePatient: byPatient ? people.data().patient : undefined,
      isBeforeDocument: !!afterChoice,
    });
    if (!result) return;
    // They were looked for among the people of the patient.
    if (kind !== AppConstants.associate) people.forget('copies');
    // Read before the intake runs, which replaces this choice.
    const former = people.choices()[kind];
    this.intake.takeFromChooser(kind, result);
    if (former) this.tellOfNewOwner(former, people.choices()[kind]);
    afterChoice?.();
  });

  readonly selectAdmission = oneAtATime(async () => {
    const { people } = this;
    const admitted = people.admittedPatient() ?? {};
    // A single selected site narrows the admissions. With none or several, no site filter is
    // passed.
    const admission = await this.admissions.chooseAdmission({
      // A caregiver's row names the patient, whose admissions they are, as `careGiver`.
      userId: caregiverIdOf(admitted) ?? userIdOf(admitted) ?? '',
      admissionId: people.data().patient?.patientAdmissionId,
      siteIds: people.selectedSites.length === 1 ? people.selectedSites : undefined,
    });
    if (!admission) return;
    // Has to come before the new site and admission are stored, so that the reset cannot undo
    // them.
    if (this.draft.documentType.allowAssociatePatient) people.resetAllPatientDependentData();
    people.takeSites({ selectedSite: admission.siteId });
    // The intake keeps this field locked after a patient was picked from the list until the
    // admission is known.
    people.lock({ disableRecipientField: false });
    people.chooseAdmission(admission);
    // Comes last because the lookup reads the admission id and the chosen people at the moment it
    // is called.
    void this.intake.fetchSiteRegistrationId(people.selectedSite[0]);
  });

  readonly selectRecipientsCompleteDoc = oneAtATime(async () => {
    if (this.lacksSomething()) return;
    const { people } = this;
    const result = await this.pickers.chooseDocumentCopyRecipients(
      chartOwner(people.data()) ?? {},
      people.admissionId(),
      people.choices().copies?.value,
    );
    if (result === 'SKIP') return people.forget('copies');
    // A closed dialog and a result without roles both give an empty list here, so the former
    // copies stay. Only 'SKIP' removes them.
    const { selectedStaffRoles: ids = [], selectedStaff: chosen = [] } = result ?? {};
    const text = chosen.map(({ displayName }) => displayName).join(', ');
    if (ids.length) people.chooseCopies({ value: ids, text });
  });

  /**
   * Files picked for Maria (61) stay held when George (62) replaces her, so the sender is told
   * whose they are now. Nothing is shown if the same person is picked again, the choice is gone,
   * or the document came from a folder.
   */
  private tellOfNewOwner(former: Choice<ChosenPerson>, now?: Choice<ChosenPerson>): void {
    const isOther = now && userIdOf(now.value) !== userIdOf(former.value);
    if (!isOther || !this.held.galleryFile().length) return;
    // The name becomes part of a message text, so its markup characters are escaped.
    const params = { name: escapeHtml(now.text) };
    this.common.showMessage('MESSAGES.FILES_HAVE_NEW_OWNER', { params, isFailure: false });
  }

  /** True when a field is still empty, which the user is then told. */
  lacksSomething(): boolean {
    // The last missing thing is the one named: without a recipient and without a document name,
    // the message is about the document. A typed name that was emptied counts as missing.
    const key = validationForRecipients(
      this.draft.documentType,
      this.people.data(),
      this.held.documentDisplayText(),
      this.draft.isMultiAdmissions,
    );
    return this.problems.refuses(key ? { key } : undefined);
  }
}
