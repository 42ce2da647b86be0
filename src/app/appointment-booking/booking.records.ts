// Times are the wall clock of the booking's zone. They go out with a "Z" and are never converted.

export interface PatientInfo {
  email: string;
  firstName: string;
  lastName: string;
  /** As it was typed or picked, or `defaultDateOfBirth`. */
  dob: string;
  countryCode: string;
  countryIsoCode: string;
  phoneNumber: string;
}

export interface BookingApiReply {
  /** Anything but "SUCCESS" is a failure. */
  status?: string;
}

export interface BookingOtpVerification {
  uuid: string;
  otp: string;
  recaptcha: string;
}

export interface VerificationReply extends BookingApiReply {
  session: string;
  userConsent: boolean;
  /** An offset text of the time-zone table. */
  timeZone: string;
}

export interface BookingSlotRow {
  /** Both begin with HH:mm. */
  startTime: string;
  endTime: string;
  availability: boolean;
}

export interface BookingSlot extends BookingSlotRow {
  /** YYYY-MM-DD. */
  date: string;
  /** On a 12-hour clock. */
  from: string;
  to: string;
  /** Free, and far enough ahead. */
  isAvailable: boolean;
}

export interface BookingAvailabilityQuery {
  startIntervalTime: string;
  endIntervalTime: string;
  regId: string;
  timeZone: string;
}

export interface BookingVisitRequest {
  regId: string;
  startTimeWithDate: string;
  endTimeWithDate: string;
  patientVisitConsent: boolean;
  patientReminder: boolean;
  locationTimezone: string;
}

export interface CreateVisitReply extends BookingApiReply {
  data?: { error?: { message?: string } };
}
