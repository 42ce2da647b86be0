export const PartnerLaunchKind = { documents: 1, forms: 2 } as const;
export type PartnerLaunchKind = (typeof PartnerLaunchKind)[keyof typeof PartnerLaunchKind];

/** The patient whom a partner system had open when it launched the app. */
export interface PartnerPatient {
  id?: number | string;
  displayName?: string;
  firstName?: string;
  lastName?: string;
  dob?: string;
  gender?: string;
  mobile?: string;
  email?: string;
}

/** What a partner system's launch link asks for, kept while its flow runs. */
export interface PartnerContext {
  type?: PartnerLaunchKind;
  patientMrn?: string;
  patientGuid?: string;
  patient?: PartnerPatient;
  /** Where the flow ends; without one the window closes. */
  callbackUrl?: string | false;
  /** The partner's own id of the document, or empty. */
  externalDocumentId?: string;
  /** Of forms. */
  formId?: string;
  formType?: string;
  formName?: string;
  /** Of documents. */
  documentCategoryId?: string;
  fileDetails?: unknown;
  documentTypeDetails?: unknown;
  /** Pages of the flow add what they come to know. */
  [field: string]: unknown;
}
