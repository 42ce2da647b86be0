/*
 * Tests the address list through its rendered page, with a client whose searches and saves stay
 * open until a test answers them. `setUp` draws the list for patient 61 and answers its first
 * search. Later searches join `searches` in the order they are made, so a test picks a request by
 * its index. Steps that change the page go through `after`, which waits until it is stable again.
 * The tests turn on what becomes of typed text when a save, a search or another patient comes in
 * between.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { CommonService } from '../../core/ui/common-service';
import { AddressChangeReply, AddressClient } from './address-client';
import { AddressListComponent } from './address-list-component';
import { PatientAddressRecord } from './address-rules';

/**
 * A function, so that each reply brings new objects, as a server's would. The list can't then rely
 * on identity to recognise an address that it already shows.
 */
const addresses = () => [
  { id: 2, line1: 'Alder Lane', category: '1' },
  { id: 1, zipCode: '10001', category: 9 },
];

/**
 * Group 3 makes the user a patient, who gets no buttons; the default of 2 may edit.
 */
async function setUp(group = 2) {
  const searches: Subject<PatientAddressRecord[]>[] = [];
  const reply = new Subject<AddressChangeReply>();
  const client = {
    // `push` returns the new length, so one less is the index of the Subject just added: the first
    // search gets index 0.
    search: () => searches[searches.push(new Subject()) - 1],
    update: vi.fn(() => reply),
  };
  const trackActivity = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: AddressClient, useValue: client },
      { provide: ActivityService, useValue: { trackActivity } },
      { provide: CommonService, useValue: { showMessage: vi.fn() } },
    ],
  });
  TestBed.inject(SharedService).userData.set({ group } as unknown as UserData);
  const fixture = TestBed.createComponent(AddressListComponent);
  const all = <T extends HTMLElement>(selector: string) => [
    ...(fixture.nativeElement as HTMLElement).querySelectorAll<T>(selector),
  ];
  const after = (change: () => void) => {
    change();
    return fixture.whenStable();
  };
  const showPatient = (id: number, displayName: string) =>
    after(() => {
      fixture.componentRef.setInput('patientID', id);
      fixture.componentRef.setInput('patientActivityDetails', { displayName });
    });
  await showPatient(61, 'Maria');
  await after(() => searches[0]!.next(addresses()));
  return { after, all, client, reply, searches, showPatient, trackActivity };
}

describe('AddressListComponent', () => {
  it('shows a patient their addresses, and no way to change them', async () => {
    const { all } = await setUp(3);
    // The first line with text becomes the summary: `line1` for id 2, the zip code for id 1.
    // Category '1' matches shipping although it is a text, while 9 matches nothing and falls back
    // on others.
    expect(all('summary').map((row) => row.textContent.trim())).toEqual(['Alder Lane', '10001']);
    expect(all<HTMLImageElement>('summary img').map(({ src }) => src.split('/').pop())).toEqual([
      'Shipping.png',
      'Others.png',
    ]);
    expect(all('details button')).toEqual([]);
  });

  const streets = 'details app-field:nth-child(2) input';

  // Leaves both rows open with 'Street 0' and 'Street 1' typed, and the first one's save sent but
  // not answered. The caller decides what happens before `reply` emits.
  async function editBoth({ after, all, client, searches }: Awaited<ReturnType<typeof setUp>>) {
    await after(() => all('.buttons button:first-child').forEach((edit) => edit.click()));
    await after(() =>
      all<HTMLInputElement>(streets).forEach((street, row) => {
        street.value = `Street ${row}`;
        street.dispatchEvent(new Event('input'));
      }),
    );
    await after(() => all('details form')[0]!.dispatchEvent(new Event('submit')));
    // Each save fetches the address first.
    await after(() => searches[1]!.next(addresses()));
    await vi.waitFor(() => expect(client.update).toHaveBeenCalled());
  }

  it('saves one row while another is being edited', async () => {
    const list = await setUp();
    await editBoth(list);
    await list.after(() => list.reply.next({ status: 200 }));
    await vi.waitFor(() => expect(list.searches).toHaveLength(3));
    // The third search still brings 'Alder Lane'. The saved row has nothing begun any more and
    // takes it with its form closed, while the other row keeps its object and so its text.
    await list.after(() => list.searches[2]!.next(addresses()));
    expect(list.all<HTMLInputElement>(streets).map(({ value }) => value)).toEqual(['Street 1']);
  });

  it('keeps an address that a search does not find for as long as it is being edited', async () => {
    const { after, all, searches } = await setUp();
    await after(() => all('.buttons button')[0]!.click());
    await after(() => {
      const [street] = all<HTMLInputElement>(streets);
      street!.value = 'Alder Road';
      street!.dispatchEvent(new Event('input'));
    });
    await after(() => all('app-search-row button')[0]!.click());
    await after(() => all('app-search-row form')[0]!.dispatchEvent(new Event('submit')));
    const found = [{ id: 1, zipCode: '10001', category: 9 }];
    await after(() => searches[1]!.next(found));
    const shown = () => all('summary').map((row) => row.textContent.trim());
    // The search found id 1 alone, so the row being edited is added behind it. Its summary still
    // reads 'Alder Lane', because the typed text is not part of the address until it is saved.
    expect(shown()).toEqual(['10001', 'Alder Lane']);
    expect(all<HTMLInputElement>(streets).map(({ value }) => value)).toEqual(['Alder Road']);

    // The edited row now stands second. Giving up its edit makes the list search again, and with
    // nothing begun the row no longer outlives a reply that lacks it.
    await after(() => all('.buttons button:first-child')[1]!.click());
    await after(() => searches[2]!.next(found));
    expect(shown()).toEqual(['10001']);
  });

  it('keeps the edits of two rows apart, and everything of one patient from the next', async () => {
    const list = await setUp();
    const { all, client, reply, searches, showPatient, trackActivity } = list;
    await editBoth(list);
    expect(client.update).toHaveBeenCalledWith(
      expect.objectContaining({ id: 2 }),
      expect.objectContaining({ line1: 'Street 0', category: 'shipping' }),
      61,
    );

    await showPatient(62, 'George');
    expect(all('details')).toEqual([]);
    // The save for patient 61 is answered while 62 is on the page. It is still reported, under the
    // name read before the request.
    reply.next({ status: 200 });
    await vi.waitFor(() => expect(trackActivity).toHaveBeenCalled());
    expect(trackActivity.mock.lastCall).toMatchObject([
      { des: { data: { patientName: 'Maria' } } },
    ]);
    // The first list, the fetch before the save and the list of patient 62. A fourth would mean
    // that the old save had refreshed the new patient's list.
    expect(searches).toHaveLength(3);
  });
});
