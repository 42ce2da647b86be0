/*
 * Carries a signature request from its template fields to the sent document. Opening it sets the
 * plain state and starts the pages; the first loaded image then places the template's fields, and
 * each image after it may pull fields back onto its page. The fields live in the filling service,
 * which this class shares and changes. Sending is a loop that the user drives: each try checks the
 * fields and ends in a message, in the sender's own step or in the request going out.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { take } from 'rxjs';
import { messageTexts } from '../../core/config/message-texts';
import { ActivityNames } from '../../core/constants/activity-names';
import {
  SignatureConstants,
  signatureDocumentPalette,
} from '../../core/constants/signature-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { escapeHtml } from '../../core/helpers/escape-html';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import type { DesignViewState } from '../../document-center';
import {
  allowedSize,
  getDocumentWidthAndHeight,
  onPage,
  screenBox,
  type Size,
} from '../fields/geometry';
import { changed, type Fields, type SignaturePaletteField } from '../fields/palette-field';
import { prefillDataOf } from '../fields/prefill';
import { FieldFilling } from '../filling/field-filling';
import { isUserSigningDesign } from '../filling/saved-signature-rules';
import { DocumentActivities } from '../page/document-activities';
import { DocumentPages } from '../page/document-pages';
import { PageExits } from '../page/page-exits';
import { SingleSending } from '../page/single-sending';
import { yesOrNo } from '../page/yes-or-no';
import { inFreePlace } from './free-place';
import { createPaletteButton, type WantedField } from './new-field';
import { paletteInput } from './palette-input';
import { RequestSender } from './request-sender';
import { checkSend, isOwnField, sendLabels } from './send-check';
import {
  designOf,
  hasPatientOnDevice,
  signersOf,
  type Design,
  type DocumentSigner,
} from './signers';
import { bindPaletteDetailsFromTag, prepopulateData } from './template-fields';

/**
 * Asked when the sender himself decides whether a new field must be filled, by the kind of the
 * field.
 */
const mandatoryQuestions = {
  Sign: messageTexts.signatureAreMandatoryMessage,
  Text: messageTexts.textBoxAreMandatoryMessage,
  Checkbox: messageTexts.checkboxMandatoryMessage,
};

const requestPage = `${RoutePaths.documentCenter}/select-document`;

/** The design view: the sender places fields for each signer, fills his own, and sends them. */
@Injectable()
export class DesignStore {
  private readonly activities = inject(DocumentActivities);
  private readonly common = inject(CommonService);
  private readonly exits = inject(PageExits);
  private readonly filling = inject(FieldFilling);
  private readonly overlay = inject(BusyOverlay);
  private readonly pages = inject(DocumentPages);
  private readonly questions = inject(Questions);
  private readonly sender = inject(RequestSender);
  private readonly sending = inject(SingleSending);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  // Set by `open`, before anything is drawn.
  design!: Design;
  documentSignersDetails: readonly DocumentSigner[] = [];
  /**
   * Needed by the getters and by nearly every step, so nothing here may be used before `open`.
   */
  private folder!: DesignViewState['folder'];

  get patientText(): string | undefined {
    return this.folder.patientText;
  }

  /**
   * The same list that the filling service holds, for reading only.
   */
  readonly addObjects = this.filling.fields.asReadonly();
  readonly selectedSigner = signal<DocumentSigner | undefined>(undefined);
  /** The first page is there to place fields on. */
  readonly showSignDoc = signal(false);
  /** The sender's own step: fields are fixed, and his own can be filled. */
  readonly myPaletteSign = signal(false);
  /** The own field that is to be filled next; a new object each time that he is led there. */
  readonly marked = signal<{ id: string; visit: object } | undefined>(undefined);
  readonly isScrollFrozen = signal(false);
  /** The names of the checkbox groups. */
  readonly signatureGroupDetails = signal<readonly string[]>([]);
  /** From the sender's first group on, each new checkbox may join one. */
  readonly hasMadeGroup = signal(false);
  /**
   * Follows the sender's step alone. The design is no signal, so it must be set before this is
   * first read.
   */
  readonly sendButtonText = computed(() => sendLabels(this.design, this.myPaletteSign()).label);

  /**
   * Ids stay in here for good, so a value that the user has cleared is not filled in again.
   */
  private readonly prefilledIds = new Set<string>();
  /** The fields as the type's template has them. */
  private templateFields: Fields = [];
  /**
   * Set once the request is out and never reset, which blocks a second sending.
   */
  private isSent = false;

  constructor() {
    // Subscribed before the next line, so that at the first image the template's fields are there
    // before they are moved onto the page.
    this.pages.imageLoaded$.pipe(take(1), takeUntilDestroyed()).subscribe(() => this.begin());
    this.pages.imageLoaded$.pipe(takeUntilDestroyed()).subscribe(() => this.keepFieldsOnPage());
  }

  open({ folder, selectDocument }: DesignViewState): void {
    const type = 'folder' in selectDocument ? selectDocument.folder.doctype : selectDocument;
    const { document: request, data } = folder;
    this.folder = folder;
    // The signers, the first selection and the filling rules below build on the design, so it
    // comes first.
    this.design = designOf(type, Number(this.shared.userData()?.userId), data);
    this.documentSignersDetails = signersOf(this.design, (key) => this.texts.translate(key));
    // The first signer is preselected; without signers nobody is.
    this.selectedSigner.set(this.documentSignersDetails[0]);
    this.filling.prepare({
      request,
      type,
      stampOf: () => ({ date: type.dateWithSign?.sender }),
      isUserSigning: isUserSigningDesign(type, request.signatureStatus),
    });
    // Comes last, because the loaded image leads to `begin`, which reads the folder and the
    // design.
    this.pages.open(request);
  }

  signerSelected(identifier: string): void {
    // An unknown identifier clears the selection, and new fields then have no signer.
    const signer = this.documentSignersDetails.find((entry) => entry.identifier === identifier);
    this.selectedSigner.set(signer);
    const data = { ...this.docDetails, selectedUserName: signer?.name };
    const { setField, setFieldDes } = ActivityNames;
    this.activities.track(setField, setFieldDes, data, this.activities.displayName);
  }

  readonly addField = oneAtATime(async (wanted: WantedField) => {
    const image = this.pages.image();
    // A field can't be placed without an image to measure against.
    if (!image || this.pages.hasFailed()) return;
    const { left, top } = this.pages.scrollPosition();
    const offset = SignatureConstants.scrollDefaultValue;
    // A location from the document's delivery details sets the size instead of the default
    // palette. Its numbers may be strings, which the plus signs below convert.
    const { width, height } = this.folder.docDeliveryDetails?.location ?? signatureDocumentPalette;
    // Starts from the scroll position, so a new field appears in the part of the page that the
    // user is looking at.
    const placement = {
      type: this.design.type,
      signer: this.selectedSigner(),
      page: this.pages.shownPage(),
      box: { left: left + offset, top: top + offset, width: +width, height: +height },
      image,
    };
    const made = createPaletteButton(wanted, placement, this.addObjects());
    if (!made) return this.tell('ERROR_MESSAGES.CHECKBOX_NOT_ALLOWED');

    const { field, isSenderChoice } = made;
    this.trackField(field, true);
    // Asks only if the choice is the sender's; otherwise the field already knows whether it is
    // mandatory.
    const mandatory = isSenderChoice
      ? await this.showValidationMessageForUserChoice(field)
      : field.mandatory;
    // Looks for a free place only after the answer, among the fields as they are by then, since
    // the list may have changed while the question was open.
    this.filling.fields.update((fields) => [
      ...fields,
      { ...inFreePlace(field, fields, image), mandatory },
    ]);
  });

  addGroup(groupName: string): void {
    // The set keeps a name from being listed twice: adding 'A' to ['A'] leaves ['A'].
    this.signatureGroupDetails.update((names) => [...new Set([...names, groupName])]);
    this.hasMadeGroup.set(true);
  }

  removePaletteOption(field: SignaturePaletteField): void {
    this.filling.fields.update((fields) => fields.filter(({ id }) => id !== field.id));
    // Runs after the removal, so it sees only the fields that are left. A group name goes with its
    // last field, and with the last group new checkboxes are no longer offered one.
    if (!this.addObjects().some(({ groupName }) => groupName === field.groupName)) {
      this.signatureGroupDetails.update((names) => names.filter((one) => one !== field.groupName));
      if (!this.signatureGroupDetails().length) this.hasMadeGroup.set(false);
    }
    this.trackField(field, false);
  }

  /** In pixels of the image as it is shown without zoom. */
  move(field: SignaturePaletteField, to: { left: number; top: number }): void {
    const image = this.pages.image();
    if (!image) return;
    // The field's box is converted to shown pixels, given the new corner and kept within the page,
    // then converted back to the document's measure.
    const drawn = onPage({ ...screenBox(field, image), ...to }, image);
    const { left, top } = getDocumentWidthAndHeight(drawn, false, image);
    // Only the corner is taken over; the stored size is kept, so repeated moves can't alter it by
    // rounding.
    this.filling.change(field.id, { box: { ...field.box, left, top } });
  }

  onResizing(field: SignaturePaletteField, wanted: Size): void {
    const image = this.pages.image();
    if (!image) return;
    // Only the size matters here, so the corner is set to 0 and dropped again after the
    // conversion.
    const drawn = { left: 0, top: 0, ...allowedSize(field, wanted, image) };
    const { width, height } = getDocumentWidthAndHeight(drawn, false, image);
    // The origin 'hand' also takes the field out of the correction in `keepFieldsOnPage`, which
    // handles template fields only.
    this.filling.change(field.id, { origin: 'hand', box: { ...field.box, width, height } });
  }

  /** The document and its people too are lost with a request that was not sent. */
  hasUnsavedInput(): boolean {
    return !this.isSent;
  }

  /** The request's own page still has all but the fields. */
  leadsOnTo(url: string): boolean {
    // The address has to match exactly, and any added, removed or replaced field makes this false.
    return url === requestPage && this.hasTemplateFields();
  }

  async askToLeave(): Promise<boolean> {
    const isMeant = await this.questions.ask({
      header: 'MESSAGES.SIGNATURE_REQUEST_CONFIRMATION',
      deed: 'BUTTONS.LEAVE_WITHOUT_SENDING',
      refusal: 'BUTTONS.KEEP_EDITING',
      losesInput: true,
    });
    // Closing the question without an answer counts as staying, and only a real departure is
    // tracked.
    if (!isMeant) return false;
    const { cancelSignatureProcess: name, cancelSignatureProcessDes: description } = ActivityNames;
    this.activities.track(name, description, this.docDetails, this.docDetails.actualFileName);
    return true;
  }

  /**
   * One try to send. It may end early with a message or at the sender's own step, and he then
   * starts it again himself.
   */
  readonly documentSend = oneAtATime(async () => {
    const image = this.pages.image();
    if (!image || this.isSent) return;
    // Must come before the check, which would otherwise miss the values that are filled in here.
    const isPartlyPrefilled = this.prefillFromPartner();
    const check = checkSend(this.addObjects(), this.design, {
      senderName: this.activities.displayName,
      selfSignButtonClicked: this.myPaletteSign(),
      isPartlyPrefilled,
    });
    if (check.next === 'message') return this.tell(check.key, { userName: check.userName ?? '' });
    if (check.next === 'ownStep') return this.enterOwnStep(check.field);
    // Reads the fields again, with the prefilled values in them.
    const inputs = this.addObjects().map((one) => paletteInput(one, this.design.senderId, image));
    const sentId = await this.sender.send(this.folder, this.design, inputs);
    // No id means that nothing was sent. The state stays as it is, so the user can try again.
    if (sentId === undefined) return;
    // Set before the exit below, so that `hasUnsavedInput` already answers false when the page is
    // left.
    this.isSent = true;
    this.common.showMessage(this.outcome());
    this.exits.afterSend(sentId);
  });

  private outcome(): string {
    // Tested first, since a request sent without its changes must not be reported as a plain
    // success.
    if (this.sending.lacksChanges) return 'ERROR_MESSAGES.SENT_WITHOUT_CHANGES';
    const isSignedHere = hasPatientOnDevice(this.design.type);
    return isSignedHere ? 'SUCCESS_MESSAGES.DOCUMENT_READY_HERE' : 'SUCCESS_MESSAGES.DOCUMENT_SENT';
  }

  private get docDetails() {
    return {
      actualFileName: this.folder.selectedFileDetails.documentDisplayText,
      documentUniqueName: this.folder.document.document.displayText,
    };
  }

  /**
   * Runs once, at the first image, because the template's fields are bound with the number of
   * pages.
   */
  private begin(): void {
    const { document: request } = this.folder;
    const { type, senderId, allowPersonalSignature } = this.design;
    const pageCount = this.pages.totalDocsCount();
    const fields = bindPaletteDetailsFromTag(this.design, pageCount, prefillDataOf(request));
    // Only groups of the sender or of nobody are offered for new checkboxes; those of other
    // signers are left out.
    const grouped = fields.filter(({ group, userId }) => group && (userId === senderId || !userId));
    this.filling.fields.set(fields);
    // Keeps the very same field objects, as `hasTemplateFields` compares by identity.
    this.templateFields = fields;
    this.signatureGroupDetails.set([...new Set(grouped.map(({ groupName }) => groupName))]);
    this.showSignDoc.set(true);
    this.overlay.endStart('partner');
    this.activities.track(
      ActivityNames.documentUpload,
      ActivityNames.documentUploadDes,
      {
        ...this.docDetails,
        status: request.signatureStatus,
        sendDocumentWithoutSignature: type.sendDocumentWithoutSignature,
        ObtainSignature: type.obtainSignature,
        personalSignature: allowPersonalSignature,
      },
      this.activities.displayName,
      `${ActivityNames.signatureRequest}-${request.signatureStatus}`,
    );
    // A type that does not allow the design view is sent straight away if the template brought
    // fields. The same checks apply, so it can still stop at a message or at the sender's own
    // step.
    if (request.type && !request.type.allowDesignView && fields.length) void this.documentSend();
  }

  /** A template may be made for a larger page, and a field beside the page is out of reach. */
  private keepFieldsOnPage(): void {
    const image = this.pages.image();
    if (!image) return;
    // Has to be read before the loop, whose moves replace field objects and would look like
    // changes by the user.
    const isUntouched = this.hasTemplateFields();
    for (const field of this.addObjects()) {
      // The image measures the shown page only, so fields of other pages wait until their own
      // image has loaded.
      if (field.origin !== 'template' || field.page !== this.pages.shownPage()) continue;
      const drawn = screenBox(field, image);
      const { left, top } = onPage(drawn, image);
      // A field that already lies within the page is left alone and keeps its identity.
      if (left !== drawn.left || top !== drawn.top) this.move(field, { left, top });
    }
    // Takes the corrected fields as the new template state, so the correction does not count as an
    // edit. If the user had changed something before, the old state stays and the edit remains
    // known.
    if (isUntouched) this.templateFields = this.addObjects();
  }

  private hasTemplateFields(): boolean {
    // Compares objects, not values: a field that was moved away and back still counts as changed.
    const [fields, template] = [this.addObjects(), this.templateFields];
    return fields.length === template.length && fields.every((one, row) => one === template[row]);
  }

  /** Fills each field once. Tells whether that has left some with a value and some without. */
  private prefillFromPartner(): boolean {
    const launch = this.shared.automaticLinkedItems();
    const fresh = this.addObjects().filter(({ id }) => !this.prefilledIds.has(id));
    // Without a partner launch nothing is marked as filled.
    if (!launch || !this.exits.isPartnerLaunch) return false;
    const filled = fresh.map((field) => prepopulateData(field, this.design, launch));
    for (const field of filled) {
      // Remembered even if no value was found, so each field gets a single try.
      this.prefilledIds.add(field.id);
      this.filling.change(field.id, field);
    }
    const count = filled.filter(({ signature }) => signature).length;
    // With 2 of 3 fields filled this is true, with 3 of 3 false. At the next try without new
    // fields nothing is fresh, the count is 0 and the answer is false, so the same prefilling is
    // reported only once.
    return count > 0 && count !== this.addObjects().length;
  }

  private enterOwnStep(first?: SignaturePaletteField): void {
    // The first entry is silent. Whoever is already at this step and sends again is told that a
    // field is still missing.
    if (this.myPaletteSign()) {
      const displayText = this.texts.translate(sendLabels(this.design, true).word);
      this.tell('VALIDATION_MESSAGES.REQUIRED_SIGNATURE_FIELD', { displayText });
    }
    this.myPaletteSign.set(true);
    // Marks the sender's own fields, which stay in sight at this step while some of the others are
    // hidden.
    this.filling.fields.update((fields) =>
      fields.map((field) => changed(field, { mySignNeed: isOwnField(field, this.design) })),
    );
    if (!first) return;
    this.marked.set({ id: first.id, visit: {} });
    // Only fields of the shown page are drawn, so the marked one needs its page.
    this.pages.next(first.page);
  }

  private async showValidationMessageForUserChoice(field: SignaturePaletteField): Promise<boolean> {
    const question = mandatoryQuestions[field.paletteType];
    const isMandatory = await this.questions.ask({
      header: 'TITLES.SIGNATURE_REQUEST',
      message: question,
      choices: yesOrNo,
      mustBeAnswered: true,
    });
    // An undefined answer makes the field optional.
    return isMandatory ?? false;
  }

  private trackField({ paletteType, mandatory, page }: SignaturePaletteField, isAdded: boolean) {
    const { signatureField, textField } = SignatureConstants.paletteType;
    const [ofField, ofCheckbox] = isAdded
      ? ['MESSAGES.ADDED_FIELD', 'MESSAGES.ADDED_CHECKBOX']
      : ['MESSAGES.REMOVED_FIELD', 'MESSAGES.REMOVED_CHECKBOX'];
    // A checkbox has a text of its own, and the other kinds share one. Removing a mandatory
    // signature from page 2 uses the removal text with the signature's name, the mandatory wording
    // and 2.
    const activityDescriptionfields = this.texts.translate(
      paletteType === 'Checkbox' ? ofCheckbox : ofField,
      {
        fieldName: paletteType === 'Sign' ? signatureField : textField,
        checkBoxCondition: SignatureConstants[mandatory ? 'mandatory' : 'notMandatory'],
        page,
      },
    );
    const [name, description] = isAdded
      ? [ActivityNames.addField, ActivityNames.addFieldDes]
      : [ActivityNames.removePalette, ActivityNames.removePaletteDes];
    const data = { ...this.docDetails, activityDescriptionfields };
    this.activities.track(name, description, data, data.actualFileName);
  }

  private tell(key: string, values: Record<string, string> = {}): void {
    // The values, such as a user's name, are escaped so that HTML characters in them are shown as
    // text; the key is passed on as it is.
    const escaped = Object.entries(values).map(([name, text]) => [name, escapeHtml(text)]);
    this.common.showMessage(key, { params: Object.fromEntries(escaped) });
  }
}
