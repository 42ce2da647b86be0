/*
 * Takes a picked form through whatever choices it still needs and ends with data for the viewer,
 * or with nothing. The form's facing, the worklist and a patient chosen beforehand decide whether
 * it opens, is downloaded or goes to the recipient chooser. A practitioner form about a patient
 * takes the longest path: choose the patient, check for pending forms and drafts, then choose
 * again with that patient fixed. Undefined at any stage ends the whole sequence.
 */
import { Service, inject } from '@angular/core';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { UserService } from '../../core/people/user-service';
import { SharedService } from '../../core/state/shared-service';
import { FormActivities } from '../form-activities';
import { OfflineDownload } from '../offline/offline-download';
import { addedPatientRow } from '../offline/offline-records';
import { FormChecks } from './form-checks';
import { facingOf, pickOutcome, summaryOf } from './form-pick';
import type { FormRecipient, FormRecipientRow, FormViewData, SendableForm } from './form-view-data';
import { PatientProxy } from './patient-proxy';
import { RecipientChooser } from './recipients/recipient-chooser';

/** Where the user came from to pick a form. */
export interface PickOrigin {
  /** The worklist. */
  formType?: string;
  /** Chosen before the form. */
  patient?: FormRecipient;
}

/** Leads from a picked form to its people. */
@Service()
export class FormStart {
  private readonly activities = inject(FormActivities);
  private readonly checks = inject(FormChecks);
  private readonly chooser = inject(RecipientChooser);
  private readonly offline = inject(OfflineDownload);
  private readonly proxy = inject(PatientProxy);
  private readonly shared = inject(SharedService);
  private readonly users = inject(UserService);

  /** What the viewer is to open; nothing when the form was sent or stored, or the user gave up. */
  async selectForm(
    picked: SendableForm,
    { formType, patient }: PickOrigin,
  ): Promise<FormViewData | undefined> {
    const form = summaryOf(picked);
    // With a patient chosen beforehand, the selection is not tracked here.
    if (!patient) {
      const data = { formName: form.name, formId: form.id };
      this.activities.track(ActivityNames.selectForm, ActivityNames.selectFormDes, data);
    }
    const isOffline = formType === AppConstants.formTypes.offline;
    const outcome = pickOutcome(picked, { isOffline, hasPatient: !!patient });
    // This goes ahead of the outcome: a patient form for a patient who cannot get forms needs
    // somebody to act for them. Staff and practitioner forms skip it, as they may merely be about
    // the patient.
    if (patient && facingOf(picked) === AppConstants.patientValue && this.isOutOfReach(patient)) {
      const proxy = await this.proxy.choose(patient);
      // The proxy's fields are spread last, so they win over the form's own. Without a proxy
      // nothing opens.
      return proxy && { form: { ...form, ...proxy }, recipient: patient, facing: facingOf(picked) };
    }
    if (outcome === 'viewer') {
      // No patient at this point means a staff form that needs none, so the user becomes the
      // recipient.
      return { form, recipient: patient ?? this.self(), facing: facingOf(picked) };
    }
    if (outcome === 'download') {
      await this.offline.addFormToOffline(form, patient);
      return undefined;
    }
    return this.chooseFromModal(picked, outcome === 'chooserWithPatient', formType);
  }

  private async chooseFromModal(
    picked: SendableForm,
    associatedPatient: boolean,
    formType?: string,
  ): Promise<FormViewData | undefined> {
    // No stay is known yet, hence the empty admissionId; the second chooser receives the one that
    // came with the first choice.
    const choice = await this.chooser.choose({
      formFacing: facingOf(picked),
      tagId: picked.tagId,
      form: summaryOf(picked),
      associatedPatient,
      formType,
      admissionId: '',
    });
    if (choice && formType === AppConstants.formTypes.offline) {
      // The chooser downloads for the patients that it lists, so this one was added there.
      const patient = addedPatientRow(choice.recipient, this.shared.userData()?.mySites);
      await this.offline.addFormToOffline(choice.form, patient);
      return undefined;
    }
    // This also covers a closed chooser: the facing of undefined is undefined, so undefined is
    // returned.
    if (choice?.facing !== AppConstants.practitioner) return choice;

    const { form, facing, interactionChannel, recipient } = choice;
    // Here the chosen person is the practitioner, not somebody the form is about. Their id moves
    // to practitionerId and the user takes the place of the recipient.
    if (!associatedPatient) {
      const practitionerId = recipient.userid;
      return { form, practitionerId, recipient: this.self(), facing, interactionChannel };
    }
    // The first choice was the patient. The check has to come before the second chooser, so that
    // nobody picks practitioners for a form that is then abandoned for a worklist.
    const goesOn = await this.checkPatient(choice);
    return goesOn ? this.chooseRecipientsForPractitioner(choice, formType) : undefined;
  }

  private async checkPatient({ form, recipient }: FormViewData): Promise<boolean> {
    const data = {
      recipientName: recipient.displayname,
      recipientId: recipient.userid,
      formName: form.name,
      formId: form.id,
    };
    const { selectAssociatedPatient, selectAssociatedPatientDes } = ActivityNames;
    this.activities.track(selectAssociatedPatient, selectAssociatedPatientDes, data);
    // The patient's own id is preferred and the user id is the fallback. Passing the name makes
    // the pending question use its wording for patients.
    const request = {
      formId: form.id,
      patientId: recipient.patientId || recipient.userid,
      formName: form.name,
      patientName: recipient.displayname,
      admissionId: form.admissionId,
    };
    return (await this.checks.checkAllowEditForm(request, data)).status;
  }

  /**
   * Opens the chooser a second time, carrying over the tag, form, stay and copy recipients of the
   * first choice.
   */
  private async chooseRecipientsForPractitioner(
    first: FormViewData,
    formType?: string,
  ): Promise<FormViewData | undefined> {
    const { admissionId } = first.form;
    const choice = await this.chooser.choose({
      tagId: first.tagId,
      form: first.form,
      selectedAssociatedPatient: first.recipient,
      formFacing: first.facing,
      associatedPatient: true,
      copyOfRecipient: first.copyOfRecipient,
      formType,
      admissionId,
    });
    // The stay of the second choice wins if it has one; an empty or missing one falls back to the
    // first. With '' now and 7 before, the form keeps 7. Closing the chooser yields nothing.
    return (
      choice && {
        ...choice,
        form: { ...choice.form, admissionId: choice.form.admissionId || admissionId },
        recipient: { ...choice.recipient, patientAssociation: true },
      }
    );
  }

  /** Other forms can be about them all the same. */
  private isOutOfReach(patient: FormRecipient): boolean {
    // Only a row that carries this field can be judged, and the cast below relies on that. A
    // patient without it, such as one with just a user id, is treated as within reach.
    const isKnown = Object.hasOwn(patient, 'hasAnyContactMethod');
    return isKnown && !this.users.canGetForm(patient as FormRecipientRow);
  }

  /** The recipient of a form that is about no patient. */
  private self(): FormRecipient {
    // The user id falls back to an empty text because a recipient must have one, even when no user
    // data is set.
    const user = this.shared.userData();
    return { tenantid: user?.tenantId, userid: user?.userId ?? '', patientAssociation: false };
  }
}
