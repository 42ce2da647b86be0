/*
 * Turns a question about people into a modal and its answer into a promise. The public methods all
 * end in `open`, which gives `Modals` an id, a component that may still be loading, a title and
 * the inputs. Both copy pickers pass through `chooseCopyRecipients` on the way, so they show the
 * same component and differ only in what they feed it. No choice is remembered here: callers hand
 * in earlier ones.
 */
import { Service, Type, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import type { Id } from '../../core/helpers/ids';
import { Modals } from '../../core/ui/modals';
import {
  type AddPatientRequest,
  type AddedPatient,
  type CopyPatient,
  type DocumentCopyChoice,
  type FormCopyChoice,
  copyTitleOf,
} from './picker-records';

const { copyDocumentPageName: pageNames } = AppConstants;

/**
 * Opens the two modals that documents and forms share; their code loads then. Each answers nothing
 * when the user goes back.
 */
@Service()
export class RecipientPickers {
  private readonly modals = inject(Modals);

  /** Finds a patient, or registers a new one. */
  async addPatient<Form = unknown>(
    request: AddPatientRequest<Form>,
  ): Promise<AddedPatient<Form> | undefined> {
    const component = import('./add-virtual-patient-component').then(
      (m) => m.AddVirtualPatientComponent,
    );
    return this.open('add-patient', component, 'TITLES.CREATE_PATIENT', request);
  }

  /** @param chosen the user ids of those who were chosen before */
  chooseDocumentCopyRecipients(
    recipient: CopyPatient,
    admissionId?: Id,
    chosen: readonly Id[] = [],
  ): Promise<DocumentCopyChoice | undefined> {
    // Skipping is offered only when somebody was chosen before: `chosen` of [7] shows the button,
    // the default empty list hides it.
    return this.chooseCopyRecipients({
      recipient,
      admissionId,
      chosen,
      pageName: pageNames.documentCenter,
      isSkipButtonShow: chosen.length > 0,
    });
  }

  chooseFormCopyRecipients(
    recipient: CopyPatient,
    admissionId?: Id,
  ): Promise<FormCopyChoice | undefined> {
    const pageName = pageNames.formCenter;
    // Forms offer the skip button every time, and no earlier choice is passed.
    return this.chooseCopyRecipients({ recipient, admissionId, pageName, isSkipButtonShow: true });
  }

  /**
   * `Choice` is inferred from the caller's return type. Nothing checks at run time that the modal
   * really answers in that shape.
   */
  private async chooseCopyRecipients<Choice>(inputs: {
    recipient: CopyPatient;
    pageName: string;
    admissionId?: Id;
    chosen?: readonly Id[];
    isSkipButtonShow?: boolean;
  }): Promise<Choice | undefined> {
    const component = import('./completed-document-recipients-component').then(
      (m) => m.CompletedDocumentRecipientsComponent,
    );
    return this.open('choose-recipient-copy', component, copyTitleOf(inputs.pageName), inputs);
  }

  private async open<Result>(
    id: string,
    component: Promise<Type<unknown>>,
    title: string,
    inputs: object,
  ): Promise<Result | undefined> {
    return this.modals.askUntilClosed<Result>({
      id,
      component,
      componentProps: { ...inputs },
      label: title,
    });
  }
}
