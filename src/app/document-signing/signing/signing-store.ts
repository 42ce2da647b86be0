/*
 * Holds the state of the signing view and moves it on. open loads a request, and show spreads it
 * over the signals, hands the fields to FieldFilling and opens the pages. The first loaded image
 * then starts the walk, which goes on through findNext and through the touches that FieldFilling
 * reports. The field list itself lives in FieldFilling and is written from here too, while the
 * rules for progress come from signing-progress. Before the first show there is no context, and
 * the steps that need one do nothing.
 */
import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, type Subscription } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ActivityNames } from '../../core/constants/activity-names';
import { ServerPaths } from '../../core/constants/server-paths';
import { SignatureConstants } from '../../core/constants/signature-constants';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { logError } from '../../core/http/log-error';
import type { DocumentPollingEvent } from '../../core/socket/socket-protocol';
import { BusyOverlay, injectBusyWork } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { SavedField, SignatureRequest } from '../../document-center';
import { changed, isFillable, type SignaturePaletteField } from '../fields/palette-field';
import { FieldFilling, type Touch } from '../filling/field-filling';
import { isUserSigningRequest } from '../filling/saved-signature-rules';
import { signerStamp } from '../filling/stamp-choice';
import { DocumentActivities } from '../page/document-activities';
import { DocumentPages } from '../page/document-pages';
import { PageExits } from '../page/page-exits';
import { refusalText } from '../page/refusal-text';
import { StoredRequest, requestIn } from '../page/stored-request';
import { receivedFields } from './received-fields';
import { SignedCopy } from './signed-copy';
import { signingControls } from './signing-controls';
import {
  afterConfirmation,
  autoFilterItem,
  notStarted,
  reSignDocument,
  validatePalette,
  withSigningBegun,
  type Signing,
  type Walk,
} from './signing-progress';
import { onlooker, standingOf, viewerRole, type Standing } from './whose-turn';

const { signatureStatus, paletteStatuses } = SignatureConstants;

/** Breaks depend on the width of a text's box, and change without anybody's typing. */
const valueOf = ({ paletteType, signature, typed }: SignaturePaletteField) =>
  paletteType === 'Text' ? typed : signature;

/** The signing view: loads a request and leads its signer through the fields. */
@Injectable()
export class SigningStore {
  private readonly activities = inject(DocumentActivities);
  private readonly copy = inject(SignedCopy);
  private readonly destroyRef = inject(DestroyRef);
  private readonly exits = inject(PageExits);
  private readonly filling = inject(FieldFilling);
  private readonly graphql = inject(GraphqlService);
  private readonly overlay = inject(BusyOverlay);
  private readonly pages = inject(DocumentPages);
  private readonly shared = inject(SharedService);
  private readonly stored = inject(StoredRequest);
  private readonly isPatient = inject(TenantSettings).loggedUserIsPatient();
  private readonly wait = injectBusyWork();

  /**
   * Without user data this is NaN, which equals no owner and no field's user. It is read once,
   * when the store is created.
   */
  readonly userId = Number(this.shared.userData()?.userId);
  readonly uploadsUrl = environment.apiServer + ServerPaths.writableFilePath;

  readonly documentInfo = signal<SignatureRequest | undefined>(undefined);
  /** The row of the worklist that opened the page. */
  readonly documentRootInfo = signal<SignatureRequest | undefined>(undefined);
  /** The key of the text that says why there is no document. */
  readonly failure = signal('');
  readonly fields = this.filling.fields.asReadonly();
  readonly role = signal(onlooker);
  /** What there is to say where the viewer has nothing to do. */
  readonly standing = signal<Standing | undefined>(undefined);
  readonly progress = signal(notStarted);
  /** The field that Next has led to; `visit` is set once it is in sight. */
  readonly marked = signal<{ id: string; visit?: object } | undefined>(undefined);

  private readonly status = computed(() => this.documentInfo()?.signatureStatus);
  readonly isSigned = computed(() => this.status() === signatureStatus.signatureSignedStatus);
  readonly snapAndSignApproval = computed(() => this.status() === signatureStatus.snapSignApproval);
  /**
   * Once there is a completed message, the buttons are worked out for an onlooker, whatever the
   * role says.
   */
  readonly controls = computed(() =>
    signingControls(this.progress(), this.exits.completedMessage() ? onlooker : this.role()),
  );
  /** The field to fill next, which may lie among others. */
  readonly nextId = computed(() => this.marked()?.id ?? autoFilterItem(this.fields())[0]?.id);

  /** Opens the same document again. */
  retry = (): void => undefined;

  private loading?: Subscription;
  private refreshing?: Subscription;
  /**
   * Set by open and used again by refresh and fetchIfDone, so both ask for the document that was
   * opened last.
   */
  private address: [documentId: number, senderTenant: number] = [0, 0];
  private context?: Signing;
  /**
   * Tells the first image after show, which starts the walk, from the images of pages turned to
   * later.
   */
  private isLaidOut = false;
  /**
   * The ids still ahead on the current round of findNext, in list order.
   */
  private autoNavigateItem: readonly string[] = [];
  /** What the fields held when they last came from the server or went there. */
  private savedValues: readonly unknown[] = [];
  /**
   * The fields that were the viewer's when the request was shown. They are remembered because
   * afterConfirmation clears mySignNeed, and reSign must find them again.
   */
  private ownIds: ReadonlySet<string> = new Set();

  constructor() {
    this.pages.imageLoaded$.pipe(takeUntilDestroyed()).subscribe(() => this.imageLoaded());
    this.filling.touched$.pipe(takeUntilDestroyed()).subscribe((touch) => this.follow(touch));
    this.shared.documentPollingEvent
      .pipe(
        filter(([event]) => this.isNewsForReader(event as DocumentPollingEvent | undefined)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.refresh());
  }

  open(documentId: number, senderTenant: number, row?: SignatureRequest): void {
    // Binds the same arguments, so that a retry repeats this call in full.
    this.retry = () => this.open(documentId, senderTenant, row);
    this.address = [documentId, senderTenant];
    this.documentRootInfo.set(row);
    this.failure.set('');
    this.wait.begin();
    // Pending answers are dropped, or a slow one for the former document could replace the one
    // being opened.
    this.loading?.unsubscribe();
    this.refreshing?.unsubscribe();
    // Here takeUntilDestroyed needs the destroyRef as an argument, because open isn't bound to run
    // in an injection context as the constructor is.
    this.loading = this.graphql
      .getDocumentDetails<SignatureRequest>(documentId, senderTenant)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: ({ data }) => {
          const request = requestIn(data);
          // An answer without a usable request ends in the same failure text as an error does.
          if (request) {
            this.show(request);
            this.trackOpening(request);
          } else this.fail();
          this.wait.end(); // The page's image has begun to load, under the overlay as well.
        },
        error: (error: unknown) => {
          // A refusal that has a text isn't logged, but it fails the opening all the same.
          if (!refusalText(error)) logError(error);
          this.fail();
        },
      });
  }

  startSigningProcess(): void {
    // An emptied list makes findNext begin with the first open field again.
    this.autoNavigateItem = [];
    this.validatePalette();
    this.findNext(true);
  }

  /** @param move the signer has asked for it, so the page may be turned */
  findNext(move: boolean): void {
    if (move) this.progress.update((progress) => ({ ...progress, startSign: true }));
    // Frames are reset from the current values first, so a field that was filled since the last
    // step no longer looks as if it were to be signed.
    this.resetDroppedObjectColor();
    const open = autoFilterItem(this.fields());
    // Fields still on the list go first, so a mandatory field that was viewed but left empty waits
    // until the others have had their turn. When none of the listed ones is open, all open fields
    // count again.
    const ahead = open.filter(({ id }) => this.autoNavigateItem.includes(id));
    const [field, ...rest] = ahead.length ? ahead : open;
    // The mark is set without a visit at first, since the field may lie on another page.
    this.marked.set(field && { id: field.id });
    if (!field) {
      if (this.progress().paletteStatus !== paletteStatuses.notSigned) this.validatePalette();
    } else if (field.page !== this.pages.shownPage()) {
      // The field stays on the list because it hasn't been visited. Take a on page 1 and b and c
      // on page 2: after a, Next keeps [b, c] and turns the page. The loaded image calls
      // findNext(false), which visits b and leaves [c].
      this.autoNavigateItem = [field, ...rest].map(({ id }) => id);
      if (move) this.pages.next(field.page);
    } else {
      this.autoNavigateItem = rest.map(({ id }) => id);
      // The new object makes a repeated visit to the same field a change as well.
      this.marked.set({ id: field.id, visit: {} });
      // A text counts as visited when its box is left.
      if (field.paletteType !== 'Text') this.filling.change(field.id, { view: true });
    }
  }

  /** The server keeps the patient's values until they are submitted. */
  confirmed(): void {
    // The confirmed values become the baseline, so hasUnsavedInput no longer reports them.
    this.rememberValues();
    this.walkOn((walk, context) => afterConfirmation(walk, context));
  }

  reSign(): void {
    this.walkOn((walk, context) => reSignDocument(walk, this.ownIds, context));
  }

  /** Nothing is left to do here, also where the page stays open. */
  submitted({ signatureStatus }: SignatureRequest): void {
    const request = this.documentInfo();
    if (request) {
      // The loaded request still has the viewer's own fields as they were before submission.
      // Without them, standingOf tells what is left for the others. The ids are compared as
      // strings because ownIds holds the ids of fields.
      const isOthers = ({ id }: SavedField) => !this.ownIds.has(String(id));
      const signaturePalette = request.document.signaturePalette?.filter(isOthers);
      const document = { ...request.document, signaturePalette };
      this.standing.set(standingOf({ ...request, signatureStatus, document }));
    }
    this.rememberValues();
    this.role.set(onlooker);
    this.progress.set(notStarted);
    // Without mySignNeed, autoFilterItem finds nothing more to lead to.
    this.filling.fields.update((fields) => fields.map((one) => ({ ...one, mySignNeed: false })));
  }

  /** Whether others have filled fields on this device, which its owner then submits. */
  isHandedBack(): boolean {
    const { context } = this;
    const isOthers = (field: SignaturePaletteField) =>
      field.mySignNeed && field.userId !== this.userId;
    return Boolean(
      context?.type.obtainSignature && context.isOwner && this.fields().some(isOthers),
    );
  }

  /** The request, if the server already has all that the viewer had to do with it. */
  async fetchIfDone(): Promise<SignatureRequest | undefined> {
    // A failed fetch rejects the promise, while an absent or cancelled request gives undefined.
    const request = await firstValueFrom(this.stored.fetch(...this.address));
    if (!request || request.cancelledOn) return undefined;
    // The role is judged by the fields in the fresh answer, and what is on display stays
    // untouched.
    return viewerRole(request, this.fieldsOf(request)).signs ? undefined : request;
  }

  hasUnsavedInput(): boolean {
    // Values are compared by row, so the list must keep its length and order between two calls of
    // rememberValues.
    return this.fields().some((field, row) => valueOf(field) !== this.savedValues[row]);
  }

  /** Whoever signs keeps the document as it is, with all that was filled in. */
  private isNewsForReader(event?: DocumentPollingEvent): boolean {
    // A missing event or request gives NaN, which doesn't equal even itself, so neither counts as
    // the open document.
    const isOpen = Number(event?.documentId) === Number(this.documentInfo()?.id);
    return isOpen && !this.role().signs && !this.exits.completedMessage();
  }

  private refresh(): void {
    // The answer that is awaited already has the news.
    if (this.loading && !this.loading.closed) return;
    // Of several events in a row, the last one's fetch replaces those before it.
    this.refreshing?.unsubscribe();
    this.refreshing = this.stored
      .fetch(...this.address)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (request) => {
          if (request) this.show(request, { isNews: true });
        },
        // The user hasn't asked for news, and the page still shows how things stood.
        error: () => undefined,
      });
  }

  private rememberValues(): void {
    this.savedValues = this.fields().map(valueOf);
  }

  /**
   * Applies a step to fields and progress together, so that both come from the same starting
   * point.
   */
  private walkOn(step: (walk: Walk, context: Signing) => Walk): void {
    if (!this.context) return;
    const before = { fields: this.fields(), progress: this.progress() };
    const { fields, progress } = step(before, this.context);
    this.filling.fields.set(fields);
    this.progress.set(progress);
    // The step may have closed the marked field, so the mark is taken away and nextId works from
    // the new fields.
    this.marked.set(undefined);
  }

  private show(request: SignatureRequest, { isNews = false } = {}): void {
    const { userId } = this;
    const { type, signatureStatus: status } = request;
    // This has to come first, because isSigned is derived from it and is read further down.
    this.documentInfo.set(request);
    const fields = this.fieldsOf(request);
    this.filling.prepare({
      request,
      type,
      stampOf: (field) => signerStamp(request, userId, field),
      isUserSigning: isUserSigningRequest(type, status),
    });
    this.filling.fields.set(fields);
    // This reads the fields that were just set, so it must follow them. From here on, a differing
    // value counts as unsaved.
    this.rememberValues();
    this.ownIds = new Set(fields.filter((field) => field.mySignNeed).map(({ id }) => id));
    const role = viewerRole(request, fields);
    const isOwner = Number(request.ownerId) === userId;
    this.context = { type, userId, isOwner, submitsOnly: role.submitsOnly };
    this.role.set(role);
    this.standing.set(role.signs ? undefined : standingOf(request));
    this.progress.set(notStarted);
    // The next loaded image will call begin for a signer, also when an earlier request was laid
    // out before.
    this.isLaidOut = false;
    this.overlay.endStart('partner');

    // Whoever was sent a document that nobody signs has come to read it.
    const isDone = this.isSigned() && !request.sendDocumentWithoutSignature;
    // The pages aren't opened in this case, and the message alone tells the reader how things
    // stand.
    if (isDone && this.exits.applessDocumentWorkflow) {
      this.exits.completedMessage.set('SUCCESS_MESSAGES.APPLESS_DOCUMENT_ALREADY_SUBMIT');
      return;
    }
    if (!this.isSigned()) this.copy.prepare(request, this.documentRootInfo());
    // News goes through renew, while a document that the user opened goes through open.
    if (isNews) this.pages.renew(request);
    else this.pages.open(request);
  }

  private fieldsOf(request: SignatureRequest): SignaturePaletteField[] {
    const { userId, isPatient } = this;
    const hasPartnerDocument = Boolean(this.shared.automaticLinkedItems()?.['document']);
    return receivedFields(request, { userId, isPatient, hasPartnerDocument }, this.uploadsUrl);
  }

  private fail(): void {
    this.failure.set('ERROR_MESSAGES.DOCUMENT_NOT_LOADED');
    this.wait.end();
    this.overlay.endStart('partner');
  }

  private imageLoaded(): void {
    // The first image after show starts the walk for a signer. Later ones continue it, provided
    // startSign is set, which finishes the step that findNext left waiting at the page turn.
    if (this.role().signs && !this.isLaidOut) this.begin();
    else if (this.role().signs && this.progress().startSign) this.findNext(false);
    this.isLaidOut = true;
  }

  /** Marks the first field, and leaves the reader at the top of the page. */
  private begin(): void {
    // The check comes first, so that progress already reflects prefilled or submitted values
    // before a field is marked.
    this.validatePalette();
    const [first] = autoFilterItem(this.fields());
    // The mark has no visit, so the field isn't counted as viewed until findNext or the signer
    // gets to it.
    if (first) this.marked.set({ id: first.id });
    else this.findNext(false);
  }

  private follow(touch: Touch): void {
    // A tick alone doesn't set the status to signing; the check at the end decides the status
    // after it.
    if (touch.kind !== 'ticked') this.progress.update(withSigningBegun);
    // Opening the pad fills nothing, so startSign and the mark stay as they are.
    if (touch.kind === 'padOpened') return this.validatePalette();
    // Leaving a text doesn't count as having started.
    if (touch.kind !== 'leftText') this.progress.update((one) => ({ ...one, startSign: true }));
    // With the mark gone, nextId points to the first field that is still open.
    if (this.marked()?.id === touch.id) this.marked.set(undefined);
    this.validatePalette();
  }

  private validatePalette(): void {
    const { context } = this;
    if (context) this.progress.update((before) => validatePalette(before, this.fields(), context));
  }

  private resetDroppedObjectColor(): void {
    this.filling.fields.update((fields) =>
      fields.map((field) => {
        // Fields that can't be filled keep the frame they have.
        if (!isFillable(field)) return field;
        return changed(field, {
          frame: field.mandatory && !field.signature ? 'toBeSigned' : 'signed',
        });
      }),
    );
  }

  private trackOpening({ displayText, document, type, signatureStatus }: SignatureRequest): void {
    const { openDocument, openDocumentDes, viewDocument, viewDocumentDes } = ActivityNames;
    // The first activity carries the request's own title, the second the document's title and
    // type.
    const opened = { displayText: displayText.text, signatureStatus };
    const viewed = { documentName: document.displayText, signatureStatus, type: type.name };
    this.activities.track(openDocument, openDocumentDes, opened);
    this.activities.track(viewDocument, viewDocumentDes, viewed, this.activities.displayName);
  }
}
