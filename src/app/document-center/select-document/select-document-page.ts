/*
 * Runs one visit of the page on which a document is brought in and its people are chosen. The
 * constructor takes one of three ways: straight back without a request type, on to choosing a
 * source when the visit came with navigation state, or sending at once for a partner's launch.
 * Choices, held file and sending live in services that the component itself provides, so each page
 * instance starts with fresh ones. The template draws on computed values over those services, and
 * stopping, stepping back and leaving the page all go through the sender's stop.
 */
import { Component, ElementRef, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { ActivityNames } from '../../core/constants/activity-names';
import { RoutePaths } from '../../core/constants/route-paths';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { SwitchRowComponent } from '../../shared-ui/field/switch-row-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { takeFiles } from '../files/file-intake';
import { FilePreviewComponent } from '../files/file-preview-component';
import type { PickedFile } from '../files/file-rules';
import { DocumentUpload } from '../upload/document-upload';
import { FilingExit } from '../upload/filing-exit';
import { RequestActivities } from '../upload/request-activities';
import { FiledOnce } from '../upload/filed-once';
import { RequestUpload } from '../upload/request-upload';
import { UploadFailure } from '../upload/upload-failure';
import { ChosenPeople } from './chosen-people';
import { DocumentSources } from './document-sources';
import { HeldDocument } from './held-document';
import { PartnerRequest } from './partner-request';
import { PeopleChoosers } from './people-choosers';
import { PersonIntake } from './person-intake';
import { RequestDraft } from './request-draft';
import { UnsentChoices } from './unsent-choices';

/** The services of one visit of the page. */
const requestDraftProviders = [
  ChosenPeople,
  DocumentSources,
  DocumentUpload,
  FilingExit,
  HeldDocument,
  PartnerRequest,
  PeopleChoosers,
  PersonIntake,
  RequestDraft,
  FiledOnce,
  RequestUpload,
  UnsentChoices,
  UploadFailure,
];

/** Where the sender brings in a document and says whom it is for. */
@Component({
  selector: 'app-select-document',
  imports: [
    FieldComponent,
    FilePreviewComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    SwitchRowComponent,
    TranslatePipe,
  ],
  providers: requestDraftProviders,
  templateUrl: './select-document-page.html',
  styleUrl: './select-document-page.scss',
})
export class SelectDocumentPage implements PageWithInput {
  private readonly choosers = inject(PeopleChoosers);
  private readonly nav = inject(NavController);
  protected readonly draft = inject(RequestDraft);
  protected readonly held = inject(HeldDocument);
  protected readonly people = inject(ChosenPeople);
  protected readonly sender = inject(RequestUpload);
  protected readonly sources = inject(DocumentSources);
  /**
   * The baseline of unsent choices is taken when this service is created, which is here at the
   * latest. That is before the constructor opens a chooser, so whatever the user picks later
   * counts as a change.
   */
  private readonly unsent = inject(UnsentChoices);

  /**
   * Reading a required view child before the view exists throws. Both inputs are therefore read
   * only inside the subscription in the constructor, when a file is asked for.
   */
  private readonly docInput = viewChild.required<ElementRef<HTMLInputElement>>('docInput');
  private readonly cameraInput = viewChild.required<ElementRef<HTMLInputElement>>('cameraInput');

  /** False after a partner's launch that lacks something. */
  private readonly isPrepared = signal(this.draft.hasType);
  /**
   * Both conditions are needed: the form gives way while a request is being sent, and stays away
   * for good after an incomplete partner's launch.
   */
  protected readonly showsForm = computed(() => this.isPrepared() && !this.sender.isSending());
  /**
   * The documentType getter throws without a type, and this field is set even on a visit that the
   * constructor is about to end. So hasType has to be tested first.
   */
  protected readonly docUploadTitle =
    this.draft.hasType && this.draft.documentType.sendDocumentWithoutSignature
      ? 'BUTTONS.SUBMIT'
      : 'BUTTONS.NEXT';

  /** The fields that open a chooser, as far as the type and the choices so far ask for them. */
  protected readonly pickers = computed(() => {
    const { choosers, people } = this;
    const { documentType: type, isMultiAdmissions } = this.draft;
    const [choices, locked] = [people.choices(), people.locked()];
    // Gates two fields. With multiple admissions, a patient first brings up the admission field,
    // and only a chosen admission brings up the one for the completed document. Without them the
    // patient alone is enough, provided that the type sends completed documents.
    const hasPatient = !!people.admittedPatient();
    return [
      {
        id: 'select-recipient',
        isShown: type.allowRecipientRoles,
        label: 'LABELS.RECIPIENT',
        prompt: 'TITLES.CHOOSE_RECIPIENTS',
        text: choices.recipient?.text,
        whyLocked: locked.recipient,
        open: () => choosers.chooseFromModal('recipient'),
      },
      {
        id: 'select-patient',
        isShown: type.allowAssociatePatient,
        label: 'LABELS.ASSOCIATED_PATIENT',
        prompt: 'TITLES.CHOOSE_ASSOCIATED_PATIENT',
        text: choices.patient?.text,
        whyLocked: locked.patient,
        open: () => choosers.chooseFromModal('patient'),
      },
      {
        id: 'select-patient-admission',
        isShown: isMultiAdmissions && hasPatient,
        label: 'LABELS.ADMISSION',
        prompt: 'TITLES.CHOOSE_ADMISSION',
        text: choices.admission?.text,
        whyLocked: locked.admission,
        open: choosers.selectAdmission,
      },
      {
        id: 'select-associate',
        isShown: type.allowAssociateRoles,
        label: 'LABELS.DELEGATED_STAFF',
        prompt: 'TITLES.CHOOSE_DELEGATED_STAFF',
        text: choices.associate?.text,
        open: () => choosers.chooseFromModal('associate'),
      },
      {
        id: 'select-recipients-complete',
        isShown:
          type.sendCompletedDocument && hasPatient && (!isMultiAdmissions || choices.admission),
        label: 'LABELS.COMPLETED_DOCUMENT_GOES_TO',
        prompt: 'TITLES.CHOOSE_RECIPIENTS_OF_COMPLETED_DOCUMENTS',
        text: choices.copies?.text,
        open: choosers.selectRecipientsCompleteDoc,
      },
    ].filter(({ isShown }) => isShown);
  });

  /**
   * The calls of inject and the takeUntilDestroyed without an argument need the injection context,
   * which ends with construction. Moving them behind an await or into a callback would make them
   * throw.
   */
  constructor() {
    // Going on without a type would fail at the tracking below, which reads documentType.
    if (!this.draft.hasType) {
      this.nav.back();
      return;
    }
    // Without the overlay there is nothing to see until the answer comes.
    inject(BusyOverlay)
      .givenUp.pipe(takeUntilDestroyed())
      .subscribe(() => this.stepBack());
    // Subscribed before the sources are offered, so that no wish for an input is missed. The kind
    // 'camera' clicks the camera input, and every other kind the document input.
    this.sources.inputWanted
      .pipe(takeUntilDestroyed())
      .subscribe((kind) =>
        (kind === 'camera' ? this.cameraInput() : this.docInput()).nativeElement.click(),
      );
    // Navigation state wins over a partner's data. PartnerRequest is injected only in the second
    // branch, so an ordinary visit doesn't ask for it here.
    if (this.draft.selectDocState) {
      void this.sources.chooseOptionsForUpload();
    } else if (inject(PartnerRequest).prepare()) {
      // The order matters: forgetting first makes what the partner supplied the new baseline, so
      // that it doesn't count as the user's unsaved input while it is being sent.
      this.unsent.forget();
      void this.sender.upload();
    } else {
      // The launch is incomplete: the form stays hidden, nothing is sent, and the return skips the
      // activity below.
      this.isPrepared.set(false);
      return;
    }
    inject(RequestActivities).track(ActivityNames.tagSelect, ActivityNames.tagSelectDescription, {
      docName: this.draft.documentType.name,
    });
  }

  hasUnsavedInput(): boolean {
    return this.unsent.exist;
  }

  /**
   * The result of stop is dropped here, while stepBack passes it on to tell its caller whether
   * Back has been dealt with.
   */
  stopWork(): void {
    this.sender.stop();
  }

  /** While a request is being sent, Back leads to the form, where a wrong person can be replaced. */
  stepBack(): boolean {
    // A partner's user has no form.
    return !!this.draft.selectDocState && this.sender.stop();
  }

  /** Also when a notification, a call or the end of the session leads away. */
  ionViewWillLeave(): void {
    // Unlike stepBack, this also stops a partner's request, since the page is being left and there
    // is no question of returning to a form.
    this.sender.stop();
  }

  /**
   * An exact comparison with the address to which DocumentUpload navigates after creating a
   * request. The two have to change together, and an address with a query string would not match.
   */
  leadsOnTo(url: string): boolean {
    return url === `${RoutePaths.documentCenter}/view-document`;
  }

  protected loadDocument(input: HTMLInputElement): void {
    this.held.loadDocument(takeFiles(input));
  }

  /**
   * The recipients of the completed document go with the file, while the recipient, patient,
   * delegated staff and admission stay chosen.
   */
  protected removeFile(): void {
    this.held.clear();
    this.people.forget('copies');
  }

  /**
   * With two pictures held, removing one leaves a document and the choices alone. Once nothing is
   * left, the full removal runs, so that the recipients of the completed document are dropped too.
   */
  protected removeGalleryFile(file: PickedFile): void {
    this.held.removeGalleryFile(file);
    if (!this.held.document()) this.removeFile();
  }

  /**
   * Nothing is stopped here, because Ionic calls ionViewWillLeave when the page is left, and that
   * ends any sending.
   */
  protected cancel(): void {
    this.nav.back();
  }
}
