import { SignatureConstants } from '../../core/constants/signature-constants';
import { parseJson } from '../../core/helpers/json';
import type { ChosenPerson, SignatureRequest } from '../../document-center';

/** What a request, or a partner's launch, tells of the patient. */
export interface PrefillData {
  patientMrn?: string;
  patientGuid?: string;
  patient?: ChosenPerson;
}

export interface PrefillRules {
  /** The field for the record number shows the patient's GUID. */
  usesGuid: boolean;
  /** A template shows a full name only with both its parts, and knows no `dob`. */
  isTemplate?: boolean;
}

const kinds = SignatureConstants.prepopulationFields;

export function prefillDataOf({ prepopulationData }: SignatureRequest): PrefillData {
  return parseJson<PrefillData>(prepopulationData ?? '') || {};
}

export function exchangesGuid(type: { patientInformationExchange?: string }): boolean {
  return type.patientInformationExchange === kinds.guid;
}

/** The text of a field that acts as `kind`; empty for a free text, or when it is not known. */
export function getPrepopulatedValue(
  kind: string,
  { patientMrn, patientGuid, patient }: PrefillData,
  { usesGuid, isTemplate = false }: PrefillRules,
): string {
  if (kind === kinds.mrn) return (usesGuid ? patientGuid : patientMrn) ?? '';
  if (!patient || !Number(patient.id)) return '';

  const { firstName, lastName } = patient;
  const fullName = (...parts: (string | undefined)[]) =>
    isTemplate && !parts.every(Boolean) ? '' : parts.filter(Boolean).join(' ');
  switch (kind) {
    case kinds.flname:
      return fullName(firstName, lastName);
    case kinds.lfname:
      return fullName(lastName, firstName);
    case kinds.dob:
      return patient.dateOfBirth || (isTemplate ? '' : (patient.dob ?? ''));
    case kinds.firstName:
    case kinds.lastName:
    case kinds.mobile:
    case kinds.email:
    case kinds.gender:
      return patient[kind] ?? '';
    default:
      return '';
  }
}
