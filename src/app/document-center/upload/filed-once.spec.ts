/*
 * Checks that FiledOnce, after an upload whose answer was lost, accepts from the list only a
 * recent document of the same patient. A stubbed GraphqlService hands out prepared lists in order,
 * so each test scripts its failures and finds call by call.
 */
import { TestBed } from '@angular/core/testing';
import { Observable, firstValueFrom, of, throwError } from 'rxjs';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { FiledOnce } from './filed-once';
import type { Description } from './meta-data';

const [maria, joan] = [61, 62];
const lost = throwError(() => 'Error Code: 0,  Message: lost');

const sentFor = (id: number) =>
  ({
    sender: { userId: 34 },
    type: { id: 7, allowAssociatePatient: true },
    text: 'Insurance card',
    patient: { userId: id },
  }) as unknown as Description;

const filedFor = (associatedP: number, daysAgo: number) => ({
  id: 5,
  ownerId: 34,
  associatedP,
  type: { id: 7 },
  displayText: { text: 'Insurance card' },
  createdOn: Date.now() / 1000 - daysAgo * 86_400,
});

/**
 * Each argument answers one getDocuments call, in order, and undefined makes that call fail.
 */
function setUp(...lists: (object | undefined)[]) {
  const getDocuments = (): Observable<unknown> => {
    const listed = lists.shift();
    return listed ? of({ data: { mySignatureRequest: { signatureRequest: [listed] } } }) : lost;
  };
  TestBed.configureTestingModule({
    providers: [FiledOnce, { provide: GraphqlService, useValue: { getDocuments } }],
  });
  return TestBed.inject(FiledOnce);
}

it('takes no document of last year for one whose answer was lost', async () => {
  const once = setUp(undefined, filedFor(maria, 365));
  await expect(firstValueFrom(once.send(sentFor(maria), lost))).rejects.toContain('lost');
});

it("takes no other patient's document for one whose answer was lost", async () => {
  const once = setUp(undefined, undefined, filedFor(joan, 0));
  // Maria's doubt must not touch Joan's upload. Were it kept without the patient, Joan's listed
  // document 5 would look new and come back instead of her own reply.
  await expect(firstValueFrom(once.send(sentFor(maria), lost))).rejects.toContain('lost');
  const reply = { gqlResp: undefined };
  expect(await firstValueFrom(once.send(sentFor(joan), of(reply)))).toBe(reply);
});
