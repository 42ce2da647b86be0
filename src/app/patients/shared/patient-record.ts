/** What the outside patient system holds about a patient. */
export interface ExternalPatientInfo {
  mobile?: string | null;
  patientStatus?: string | null;
  patientEmail?: string | null;
  /** The start of care. */
  patientRefStartDate?: string | null;
  patientWorkPhone?: string | null;
  patientHomePhone?: string | null;
  patientAddress?: string | null;
  patientCity?: string | null;
  patientSite?: string | null;
  patientState?: string | null;
  patientZip?: string | null;
}

/** A patient as the activity hub shows them. */
export interface PatientActivityDetails {
  id: number;
  displayName?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  dateOfBirth?: string | null;
  gender?: string | null;
  avatar?: string | null;
  mobile?: string | null;
  emails?: readonly { value?: string | null }[] | null;
  status?: string | null;
  address?: string | null;
  city?: string | null;
  state?: string | null;
  zip?: string | null;
  comments?: readonly { comment?: string | null }[] | null;
  /** `IdentityValue` is the medical record number. */
  patientIdentity?: { IdentityValue?: number | string | null; guId?: string | null } | null;
  externalInfo?: readonly ExternalPatientInfo[] | null;
  patientCustomFields?: readonly { fieldName: string; fieldValue?: string | null }[] | null;
}

/** By what people know whose admissions or addresses they see. */
export type NamedPatient = Pick<
  PatientActivityDetails,
  'dateOfBirth' | 'displayName' | 'patientIdentity'
>;
