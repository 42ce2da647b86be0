/*
 * Tests one instance of the page across several navigations, as when a navigation stack keeps it
 * alive. The router draws nothing of it: the fixture holds the page while `comeBack` navigates
 * away and returns with or without a new patient. Replies are held back per admission, so a test
 * can let an old one arrive late.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { NEVER, Subject } from 'rxjs';
import { AdmissionRecord } from '../../core/people/admission-choice';
import { AddressClient } from '../addresses/address-client';
import { PatientHandOver } from '../hand-over/patient-hand-over';
import { AdmissionDetailsPage } from './admission-details-page';
import { AdmissionService } from './admission-service';

@Component({ template: '' })
class AnyPage {}

describe('the admission page, used again from the navigation stack', () => {
  async function setUp() {
    const replies = new Map<unknown, Subject<AdmissionRecord>>();
    // `set` returns the map, so `get` hands out the Subject just stored. Asking again for the same
    // id replaces it, and `answer` then reaches the newer request.
    const getAdmission = (id: unknown) => replies.set(id, new Subject()).get(id);
    // Never answers: the tests look at what is asked for, not at the addresses.
    const search = vi.fn((_query: object) => NEVER);
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: '**', component: AnyPage }]),
        { provide: AdmissionService, useValue: { getAdmission } },
        { provide: AddressClient, useValue: { search } },
      ],
    });
    const router = TestBed.inject(Router);
    const stateOf = (patientID: number) =>
      TestBed.inject(PatientHandOver).stamped({
        patientID,
        admission: { admissionId: `adm-${patientID}` },
      });
    await router.navigate(['/admission'], { state: stateOf(61) });
    const fixture = TestBed.createComponent(AdmissionDetailsPage);
    const page = fixture.nativeElement as HTMLElement;
    await fixture.whenStable();

    return {
      page,
      search,
      async comeBack(patientID?: number) {
        await router.navigate(['/elsewhere']);
        // Without a patient the state is empty, as on a plain return, and the page must keep what
        // it has.
        await router.navigate(['/admission'], { state: patientID ? stateOf(patientID) : {} });
        await fixture.whenStable();
      },
      async answer(patientID: number) {
        const admissionId = `adm-${patientID}`;
        replies.get(admissionId)!.next({ admissionId, mrn: `MRN-${patientID}` });
        await fixture.whenStable();
      },
      async openAddresses() {
        page.querySelectorAll<HTMLElement>('[role=tab]')[1].click();
        await fixture.whenStable();
      },
    };
  }

  it('keeps its admission on a return, and shows nothing of it for the next patient', async () => {
    const { answer, comeBack, page } = await setUp();
    await answer(61);
    await comeBack();
    expect(page.textContent).toContain('MRN-61');

    await comeBack(62);
    // The reply for 61 comes after 62 was opened. By then the page has dropped that request, so
    // nothing of it may appear.
    await answer(61);
    expect(page.textContent).not.toContain('MRN-61');
    await answer(62);
    expect(page.textContent).toContain('MRN-62');
  });

  it("closes the last patient's addresses, and asks for the next one's", async () => {
    const { comeBack, openAddresses, page, search } = await setUp();
    await openAddresses();
    expect(page.querySelector('app-address-list')).not.toBeNull();

    await comeBack(62);
    // The new patient brings the page back to its details tab, which removes the old list together
    // with its contents. Opening the tab again creates a list for 62.
    expect(page.querySelector('app-address-list')).toBeNull();
    await openAddresses();
    // The arrays must be equally long, so this also shows that each patient's addresses were asked
    // for just once.
    expect(search.mock.calls.map(([query]) => query)).toMatchObject([
      { patientId: 61, admissionId: 'adm-61' },
      { patientId: 62, admissionId: 'adm-62' },
    ]);
  });
});
