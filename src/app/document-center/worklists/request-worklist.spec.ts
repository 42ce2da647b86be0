import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { of } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { SESSION_COUNTDOWN } from '../../core/session/session-countdown';
import { RequestWorklist } from './request-worklist';

it('goes on after a full page with a document that can’t be read', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const documents = Array.from({ length: AppConstants.defaultLimit - 1 }, (_, id) => ({ id }));
  const data = { mySignatureRequest: { signatureRequest: [null, ...documents] } };
  TestBed.configureTestingModule({
    providers: [
      RequestWorklist,
      { provide: ElementRef, useValue: new ElementRef(document.body) },
      { provide: SESSION_COUNTDOWN, useValue: vi.fn() },
      {
        provide: ActivatedRoute,
        useValue: { snapshot: { params: { type: 'pending-documents' } } },
      },
      { provide: GraphqlService, useValue: { getDocuments: () => of({ data }) } },
    ],
  });
  const worklist = TestBed.inject(RequestWorklist);
  await worklist.getDocuments();
  expect(worklist.paged.rows()).toHaveLength(documents.length);
  expect(worklist.paged.status()).toBe('more');
});
