/** What a partner system's launch link asks for, kept while its flow runs. */
export interface PartnerContext {
  callbackUrl?: string;
  type?: string;
  categoryId?: string;
  externalId?: string;
  patientMrn?: string;
  [field: string]: unknown;
}
