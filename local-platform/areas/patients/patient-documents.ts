/*
 * Keeps the entries of patients' documents in the world, puts a PDF into the file store for each,
 * and lists them through GraphQL. An entry and its file are tied by storedName, while the links
 * handed to clients carry the document's id. The seed empties the list and then adds entries
 * through addPatientDocument, which other code can call as well. It needs the people and the file
 * store to be in place.
 */
import type { Area } from '../../area';
import { gridArguments, gridPage, type GridRequest } from '../../server/grid';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { daysAgo, nowInSeconds } from '../../world/clock';
import { readablePatient } from '../../world/patient-access';
import { pdfFile } from '../../world/pdf';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';

export interface PatientDocument {
  /** No signature request has it: the document store serves both by their ids. */
  id: number;
  patientId: number;
  description: string;
  category: string;
  source: string;
  /**
   * In seconds; the list multiplies it by 1000 to write an ISO date.
   */
  modifiedAt: number;
  /** In the file store. */
  storedName: string;
}

declare module '../../world/world' {
  interface World {
    patientDocuments: PatientDocument[];
  }
}

/**
 * Storing the file is part of building the record: the PDF is put into the store with the patient
 * as its owner, and the name the store gives back is kept in the entry.
 */
export function addPatientDocument(
  world: World,
  patient: Person,
  fields: Partial<PatientDocument> = {},
): PatientDocument {
  // The description is taken out first because it is used twice, for the entry and for the PDF, so
  // the two agree when the caller gives none.
  const { id = world.nextId(), description = 'Visit note' } = fields;
  return added(world.patientDocuments, {
    id,
    patientId: patient.id,
    description,
    category: 'Clinical',
    source: 'Upload',
    modifiedAt: nowInSeconds(),
    storedName: world.files.put({ ...pdfFile(description), ownerId: patient.id }).name,
    ...fields,
  });
}

function seed(world: World): void {
  world.patientDocuments = [];
  // The second value is an age in days counted back from now, so the documents keep the same age
  // whenever the platform starts.
  const documents: [patientId: number, days: number, description: string, category: string][] = [
    [61, 74, 'Referral from Dr Strand', 'Intake'],
    [61, 70, 'Insurance card', 'Billing'],
    [61, 12, 'Plan of care', 'Clinical'],
    [62, 14, 'Hospital discharge summary', 'Intake'],
    [104, 5, 'Lab results', 'Clinical'],
  ];
  // Ids follow the order of the table: the first row is 88001 and the fourth, of patient 62, is
  // 88004. Tests use these numbers, so a new row belongs at the end. The source follows from the
  // category: Intake rows came by fax, the others by upload.
  documents.forEach(([patientId, days, description, category], index) =>
    addPatientDocument(world, world.person(patientId), {
      id: 88_001 + index,
      description,
      category,
      source: category === 'Intake' ? 'Fax' : 'Upload',
      modifiedAt: daysAgo(days),
    }),
  );
}

/** The list of a patient's documents; the document store serves their files. */
export const patientDocuments: Area = {
  seed,
  graphql: [
    {
      endpoint: 'default',
      schema: `
        type PatientDocument {
          id: Int
          description: String
          fileName: String
          docCategory: String
          docSource: String
          modifiedAt: String
          docFileUrl: String
        }
        type PatientDocuments { data: [PatientDocument] }
        extend type SessionTenant {
          patientDocuments(patientId: Int, docType: String, ${gridArguments}): PatientDocuments
        }
      `,
      answers: {
        'SessionTenant.patientDocuments': (
          request: GridRequest & { patientId?: number },
          { user },
          { world },
        ) => {
          const patient = readablePatient(world, user, request.patientId);
          // An unreadable patient is refused outright, so a client can tell this from a patient
          // without documents, who gets an empty list.
          if (!patient) throw new Refusal(403, "You may not see this patient's documents.");
          // The entries are renamed to the schema's fields before paging, so gridPage works on
          // names such as docCategory and not on the stored ones. If the store no longer has the
          // file, fileName is left undefined and the rest of the row is still served.
          const rows = world.patientDocuments
            .filter(({ patientId }) => patientId === patient.id)
            .map((document) => ({
              id: document.id,
              description: document.description,
              fileName: world.files.get(document.storedName)?.fileName,
              docCategory: document.category,
              docSource: document.source,
              modifiedAt: new Date(document.modifiedAt * 1000).toISOString(),
              docFileUrl: world.links.to('files', `api/cmis/${document.id}.json`, { type: 'pdf' }),
            }));
          return gridPage(rows, request);
        },
      },
    },
  ],
};
