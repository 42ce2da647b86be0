/*
 * Checks which folder a picked document is filed in when the tenant has several sites.
 * DocumentUpload runs against stubs for the services that matter here, with the real SharedService
 * supplying the sender. Two uploads go through the same instance, and the folder handed to the
 * filing exit is what gets compared.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type { UserData } from '../../core/state/user-data';
import { ChosenPeople } from '../select-document/chosen-people';
import { HeldDocument } from '../select-document/held-document';
import { RequestDraft } from '../select-document/request-draft';
import { UnsentChoices } from '../select-document/unsent-choices';
import { DocumentUpload } from './document-upload';
import { FiledOnce } from './filed-once';
import { FilingExit } from './filing-exit';
import { UploadFailure } from './upload-failure';

// The draft still holds 'eastgate' from a file given up earlier, and neither upload may end up
// there.
it("files a picked document in its own site's folder, or in none", async () => {
  const finish = vi.fn();
  const files = [{ name: 'front.pdf' }];
  // The stubbed FiledOnce hands the upload straight back, so the reply with id 5 reaches
  // documentUpload unchanged and counts as a created request.
  const services: [unknown, object][] = [
    [FiledOnce, { send: (_: unknown, upload: unknown) => upload }],
    [FilingExit, { finish }],
    [UploadFailure, {}],
    [UnsentChoices, { forget: () => undefined }],
    [HttpService, { fileUpload: () => of({ gqlResp: { id: 5 } }) }],
    [
      GraphqlService,
      { fetchSites: vi.fn().mockResolvedValue('').mockResolvedValueOnce('harbour') },
    ],
    [TenantSettings, { getConfigValue: () => AppConstants.documentExchangeFC }],
    [
      RequestDraft,
      {
        documentType: { id: 1, sendDocumentWithoutSignature: true },
        enableMultiSite: true,
        // Of a filing center's file that was given up.
        defaultFilingCenterFolder: 'eastgate',
      },
    ],
    [
      ChosenPeople,
      { selectedSite: [7], data: () => ({}), choices: () => ({}), admissionId: () => undefined },
    ],
    [
      HeldDocument,
      {
        // Since selectedDocument gives undefined, this is a picked file, and its folder is looked
        // up for site 7 instead of being taken from the draft.
        document: () => ({ source: AppConstants.docSourceGallery, files }),
        galleryFile: () => files,
        requestText: () => 'front',
        selectedDocument: () => undefined,
      },
    ],
  ];
  TestBed.configureTestingModule({
    providers: [DocumentUpload, ...services.map(([provide, useValue]) => ({ provide, useValue }))],
  });
  // Without a sender, documentUpload returns before sending anything, and finish would never be
  // called.
  TestBed.inject(SharedService).userData.set({ userId: 34 } as UserData);

  const upload = TestBed.inject(DocumentUpload);
  // The first lookup answers 'harbour' and the second an empty string. Neither signal is ever
  // aborted, so both uploads run to their end.
  await upload.documentUpload(new AbortController().signal);
  await upload.documentUpload(new AbortController().signal);
  // The folder sits in the third argument of finish. An empty one has to arrive as it is, without
  // falling back to the draft's folder or to that of the first upload.
  expect(finish.mock.calls.map(([, , { folder }]) => folder)).toEqual(['harbour', '']);
});
