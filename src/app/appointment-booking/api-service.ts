/*
 * Builds the requests of an appointment booking. They all go through one private method, which
 * adds the base address, the headers and the context for the interceptors. Sending and checking a
 * code needs no token, while slots, availability and the visit itself carry the one in
 * BookingSession and so come after the verification. Nothing is sent until the returned observable
 * is subscribed to.
 */
import { HttpClient } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { environment } from '../../environments/environment';
import { ApiEndpoints } from '../core/constants/api-endpoints';
import {
  CALLER_SHOWS_FAILURE,
  ON_UNKNOWN_TOKEN,
  toldIfUnanswered,
} from '../core/interceptors/app-http-interceptor';
import { MAY_BE_REPEATED } from '../core/interceptors/repeat-interceptor';
import { BookingSession } from './booking-session';
import type {
  BookingApiReply,
  BookingAvailabilityQuery,
  BookingOtpVerification,
  BookingSlotRow,
  BookingVisitRequest,
  CreateVisitReply,
  PatientInfo,
  VerificationReply,
} from './booking.records';

const { javaApiBase, regId } = environment;

/** The calls of a booking. They pass by `HttpService`: a signed-in user's token must not go along. */
@Service()
export class ApiService {
  private readonly http = inject(HttpClient);
  private readonly session = inject(BookingSession);

  /**
   * The last city the session named, for requests made after the session has lost its zone.
   */
  private timeZoneCity = '';

  sendOTP(patientInfo: PatientInfo): Observable<{ patientUuid?: string }> {
    return this.call('POST', ApiEndpoints.otpSendUrl, { body: patientInfo });
  }

  verifyOTP(verification: BookingOtpVerification): Observable<VerificationReply> {
    return this.call('POST', `${ApiEndpoints.verifyOTPUrl}?regId=${regId}`, { body: verification });
  }

  resendOTP(patientUuid: string): Observable<BookingApiReply> {
    return this.call('PUT', `${ApiEndpoints.resendOTPUrl}?uuid=${patientUuid}`, { body: {} });
  }

  getSlotsApi(date: string): Observable<BookingApiReply & { data?: BookingSlotRow[] }> {
    // If the session first says 'Lima' and later has no zone, the query still says 'Lima'. It is
    // empty only while no city has been known.
    this.timeZoneCity = this.session.timeZoneInfo?.city ?? this.timeZoneCity;
    const query = `date=${date}&uuid=${regId}&timeZone=${this.timeZoneCity}`;
    return this.call('GET', `${ApiEndpoints.getSlotsUrl}?${query}`, {}, this.authorization());
  }

  getAvailability(query: BookingAvailabilityQuery): Observable<BookingApiReply> {
    // The type of a spread copy fits the record of strings that the call expects.
    const params = { ...query };
    return this.call('GET', ApiEndpoints.slotAvailabilityUrl, { params }, this.authorization());
  }

  createVisit(visit: BookingVisitRequest): Observable<CreateVisitReply> {
    // The only call here that allows a repeat; the others keep the default of false.
    const content = { body: visit, mayBeRepeated: true };
    return this.call('POST', ApiEndpoints.createVisitUrl, content, this.authorization());
  }

  /**
   * Built anew for each call, so a token that was replaced or forgotten in between isn't used
   * again.
   */
  private authorization(): Record<string, string> {
    return { Authorization: this.session.sessionToken };
  }

  /**
   * The repeat mark is taken out of the content, as it belongs in the context and not among the
   * request's options. Headers of the caller win over the default content type.
   */
  private call<Reply>(
    method: string,
    path: string,
    {
      mayBeRepeated = false,
      ...content
    }: { body?: object; params?: Record<string, string>; mayBeRepeated?: boolean },
    headers: Record<string, string> = {},
  ): Observable<Reply> {
    return this.http.request<Reply>(method, `${javaApiBase}/${path}`, {
      ...content,
      headers: { 'Content-Type': 'application/json', ...headers },
      // Whoever tries again books nothing twice.
      context: toldIfUnanswered('ERROR_MESSAGES.SOMETHING_WENT_WRONG')
        .set(CALLER_SHOWS_FAILURE, true)
        .set(ON_UNKNOWN_TOKEN, () => this.session.forgetToken())
        .set(MAY_BE_REPEATED, mayBeRepeated),
      credentials: 'omit',
    });
  }
}
