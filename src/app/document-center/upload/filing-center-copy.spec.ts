/*
 * Checks that the file name of a copy carries the record number of the right patient, whichever
 * field of the request holds the patient's id. The request brings no esi, so copy has to look the
 * number up through the stubbed people service, and the name is read from the arguments of the
 * final copy call.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { FilingCenterCopy } from './filing-center-copy';

it.each([
  ['associated', { associatedP: 61, caregiverAssociatePatient: 0 }],
  ['cared for by the recipient', { associatedP: 0, caregiverAssociatePatient: 61 }],
  ['the recipient', { associatedP: 0, caregiverAssociatePatient: 0, signer: 61 }],
])("has the record number of a patient who is %s in its file's name", async (_who, people) => {
  const copyToFilingCenterAfterSignature = vi.fn(() => of({}));
  // Only person 61 has a number, so a look-up of anybody else leaves the ESI part of the name
  // empty and the test fails.
  const systemsOf = (id: number) => [{ identifierValue: id === 61 ? 'MR-61' : '' }];
  const getExternalSystemsByPatient = (id: number) => ({
    valueChanges: of({ data: { getSessionTenant: { externalSystems: systemsOf(id) } } }),
  });
  TestBed.configureTestingModule({
    providers: [
      { provide: GraphqlService, useValue: { copyToFilingCenterAfterSignature } },
      { provide: PeopleGraphqlService, useValue: { getExternalSystemsByPatient } },
      { provide: TenantSettings, useValue: { isEnableConfig: () => false } },
    ],
  });
  // The first two rows name no signer and get 71, who has no number, so falling through to the
  // signer too early would show.
  const { signer = 71, ...patients } = people as { signer?: number };
  await TestBed.inject(FilingCenterCopy).copy({
    request: {
      id: 1,
      ownerId: 34,
      exchangeData: '',
      displayText: { text: 'Card', document: 'card.pdf' },
      document: { displayText: 'card' },
      type: { fileSavingFormatText: '{tagName}-{ESI}' },
      signatureByUsers: { userId: signer, displayName: '' },
      ...patients,
    },
    isSigned: false,
    typeName: 'Card',
    patientName: { firstName: 'Maria', lastName: 'Santos' },
    folder: 'signed',
    siteId: 7,
  });
  expect(copyToFilingCenterAfterSignature).toHaveBeenCalledWith(
    expect.objectContaining({ fileTargetNameUpdated: expect.stringContaining('Card-MR-61') }),
    expect.anything(),
  );
});
