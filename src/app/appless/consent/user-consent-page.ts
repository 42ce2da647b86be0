/*
 * Lets the signed-in user answer a request to become a patient's contact: a birth date is
 * confirmed first, then the request is accepted or rejected. The patient comes from the router's
 * navigation state, and `consent` holds how far the answer has got. The actions enter through
 * `handleUserConsent`; accepting and rejecting also pass through `orSettled`, which asks the link
 * for the stored status when a request is refused or fails. When an enrolment address turns up and
 * `webAddress` accepts it, the browser leaves the page for it.
 */
import type { HttpContext } from '@angular/common/http';
import { Component, DOCUMENT, inject, signal } from '@angular/core';
import { disabled, form, required, validate } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { Observable, firstValueFrom } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { maxDateValidator, minDateValidator } from '../../core/helpers/validators';
import { webAddress } from '../../core/helpers/web-address';
import { HttpService } from '../../core/http/http-service';
import { toldIfUnanswered, untold } from '../../core/interceptors/app-http-interceptor';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { BirthDateFieldComponent } from '../../shared-ui/field/birth-date-field-component';
import { digitsDateMask } from '../../shared-ui/field/date-masks';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ContactLinkClient } from '../../user-enrolment';
import { isoDay } from '../identity/identity-fields';
import { LinkClient } from '../link/link-client';
import type { LinkedPatient } from '../link/link.records';
import { readLink } from '../link/read-link';

interface AssociationReply {
  success?: boolean;
  status?: { message?: string };
  data?: { isEnrolled?: boolean; enrollmentURL?: string };
}

const invalidDate = 'VALIDATION_MESSAGES.INVALID_DOB';

/** Somebody is asked to become a patient's contact, and shows by the birth date that they know them. */
@Component({
  selector: 'app-user-consent',
  imports: [BirthDateFieldComponent, HeaderComponent, TranslatePipe],
  templateUrl: './user-consent-page.html',
  styleUrls: ['../link-page.scss', './user-consent-page.scss'],
})
export class UserConsentPage {
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly invitations = inject(ContactLinkClient);
  private readonly links = inject(LinkClient);
  private readonly location = inject(DOCUMENT).location;
  private readonly questions = inject(Questions);
  private readonly texts = inject(TextService);
  private readonly user = inject(SharedService).userData();

  /**
   * The router knows a current navigation only while it is running, so the state has to be read
   * during construction. Without one the record is empty, and the constructor takes no status from
   * it.
   */
  protected readonly patientData: LinkedPatient =
    inject(Router).currentNavigation()?.extras.state?.['patientData'] ?? {};
  /**
   * The text carries markup of its own, so the name is escaped first: a `<` in it then shows as a
   * character instead of opening a tag.
   */
  protected readonly patientAssociateText = this.texts.translate('MESSAGES.PATIENT_LINK_MESSAGE', {
    patientName: `<b>${escapeHtml(`${this.user?.firstName} ${this.user?.secondName}`)}</b>`,
  });
  /**
   * Undefined until something is confirmed or settled. 'verify' means that the birth date was
   * accepted and the request still awaits its answer; the other two are set by replies here or by
   * the status that `takeStatus` reads.
   */
  protected readonly consent = signal<'verify' | 'accepted' | 'rejected' | undefined>(undefined);
  protected readonly enrollmentLink = signal<string | undefined>(undefined);

  protected readonly mask = digitsDateMask;
  protected readonly dateMessages = { required: invalidDate, invalid: invalidDate };
  protected readonly userConsentForm = form(signal({ dobDate: '' }), ({ dobDate }) => {
    required(dobDate);
    // An empty value passes here because `required` already reports it, so that one mistake does
    // not give two errors.
    validate(dobDate, ({ value }) =>
      !value() || isoDay(value()) ? null : { kind: 'invalidDate' },
    );
    validate(dobDate, minDateValidator('1800-01-01'));
    validate(dobDate, maxDateValidator(new Date()));
    // Accepting sends the date again through `validate`. Were the field still open after the
    // check, a date could go out that was not the one confirmed.
    disabled(dobDate, () => this.consent() === 'verify');
  });

  protected readonly handleUserConsent = oneAtATime(
    async (action: 'verify' | 'accept' | 'reject') => {
      if (action === 'reject') return this.reject();
      // Verifying stays outside `orSettled`, because a birth date check settles nothing that an
      // earlier try could have stored.
      const reply = await this.failures.answerOf(
        action === 'verify'
          ? this.validate('confirmDOB', toldIfUnanswered('ERROR_MESSAGES.SOMETHING_WENT_WRONG'))
          : this.orSettled(this.validate('linkPatient', untold)),
      );
      const message = reply?.status?.message;
      if (message) this.common.showMessage(escapeHtml(message), { isFailure: !reply.success });
      // `orSettled` may hand back an empty record, which has neither message nor `success`. The
      // method then ends here, and the consent that `takeStatus` has set stands.
      if (!reply?.success) return;
      this.consent.set(action === 'verify' ? 'verify' : 'accepted');
      if (action === 'accept' && !reply.data?.isEnrolled) this.leaveFor(reply.data?.enrollmentURL);
    },
  );

  constructor() {
    if (this.patientData.patientId) this.takeStatus(this.patientData);
  }

  /** Whether the request has been accepted or rejected. */
  private takeStatus({ associationStatus, enrollmentURL }: LinkedPatient): boolean {
    // A status other than these two leaves `consent` as it is, but the enrolment address is
    // followed in either case.
    const isSettled = associationStatus === 'accepted' || associationStatus === 'rejected';
    if (isSettled) this.consent.set(associationStatus);
    this.leaveFor(enrollmentURL);
    return isSettled;
  }

  /**
   * The server takes an answer once. Where it says no, or nothing at all, an earlier try may have
   * worked: the link knows, and the page then shows it. That leaves nothing to tell.
   */
  private async orSettled<Reply extends object>(request: Observable<Reply | null>) {
    try {
      const reply = await firstValueFrom(request);
      const isRefused = (reply as AssociationReply | null)?.success === false;
      // Suppose that a first accept was stored but its reply got lost. The second try gets
      // `success: false`, the link reports 'accepted', and the caller receives `{}`, so no refusal
      // is shown. A null reply, or one without a `success` field, passes through unchanged.
      return isRefused && (await this.isSettled()) ? ({} as Reply) : reply;
    } catch (error) {
      if (await this.isSettled()) return {} as Reply;
      throw error;
    }
  }

  /**
   * Reads the token again from the page's own address. A link of another kind, or a string as the
   * answer, counts as not settled. A yes is more than an answer: `takeStatus` has then already set
   * `consent` and may have sent the browser away.
   */
  private async isSettled(): Promise<boolean> {
    const query = Object.fromEntries(new URLSearchParams(this.location.search));
    const link = readLink('user-consent', query);
    const reply = link.kind === 'token' ? await this.links.checkToken(link) : '';
    return typeof reply !== 'string' && this.takeStatus(reply.patientData ?? {});
  }

  private validate(action: string, context: HttpContext): Observable<AssociationReply | null> {
    const { patientId } = this.patientData;
    const dob = this.userConsentForm.dobDate().value();
    return this.http.doPost({
      endpoint: ApiEndpoints.associationRequestValidation,
      version: AppConstants.apiVersions.apiV5,
      payload: { data: { patientId, dob, action } },
      context,
    });
  }

  private async reject(): Promise<void> {
    const isSure = await this.questions.ask({
      message: 'MESSAGES.GOING_TO_REJECT_REQUEST',
      deed: 'BUTTONS.REJECT',
    });
    if (!isSure) return;
    const data = {
      patientId: Number(this.patientData.patientId),
      recipientId: Number(this.user?.userId),
    };
    const reply = await this.failures.answerOf(
      this.orSettled(this.invitations.sendNotificationEmail(data, 'reject')),
    );
    // This reply tells its success by `result`. The empty record from `orSettled` has none, but
    // `consent` was set on the way there.
    if (reply?.result) this.consent.set('rejected');
  }

  /**
   * The signal is written also when there is no address, which clears an earlier link.
   */
  private leaveFor(enrollmentURL?: string): void {
    const address = webAddress(enrollmentURL);
    this.enrollmentLink.set(address);
    if (address) this.location.assign(address);
  }
}
