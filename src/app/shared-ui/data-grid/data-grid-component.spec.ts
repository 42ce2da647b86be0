/*
 * Draws one tile each for a form, a document and a delivery, compares its text, picture
 * description and unread mark with the expected ones, then taps it and checks the event that goes
 * out.
 */
import { TestBed } from '@angular/core/testing';
import { TextService } from '../../core/ui/text-service';
import { DataGridComponent } from './data-grid-component';

/**
 * The label holds markup and an entity: a form's tile shows plain text, a document's the label as
 * it stands.
 */
const form = { id: 1, displayLabel: 'Consent &amp; <b>release</b>', isRead: false };
// In whichever zone the test runs.
const courierDateTime = String(Date.parse('2023-11-14T09:00') / 1000);
const ticket = { id: 1, courierTicketNumber: 'LF-1', courierDateTime, isRead: false };

it.each<[string, object, object]>([
  ['forms', form, { text: 'Consent & release', picture: 'Consent & release', isUnread: true }],
  ['documents', { ...form, isRead: true }, { text: form.displayLabel, picture: form.displayLabel }],
  ['delivery', ticket, { text: 'Ticket: LF-1 Updated 14 Nov' }],
])('shows and opens a tile of %s', async (type, row, expected) => {
  TestBed.inject(TextService).use({
    LABELS: { TICKET_NO: 'Ticket', UNREAD: '', UPDATED: 'Updated' },
  });
  const fixture = TestBed.createComponent(DataGridComponent);
  const opened = vi.fn();
  fixture.componentInstance.itemBtnClick.subscribe(opened);
  fixture.componentRef.setInput('extraData', { type, trackBy: 'id', image: 'form.png' });
  fixture.componentRef.setInput('gridData', [row]);
  await fixture.whenStable();

  const tile = (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>('#item-0')!;
  // toEqual passes over undefined properties, so the delivery, which has no picture, and the read
  // document need not name what they lack.
  expect({
    text: [...tile.children]
      .map(({ textContent }) => textContent.trim())
      .join(' ')
      .trim(),
    picture: tile.querySelector('img')?.alt,
    isUnread: tile.classList.contains('unread') || undefined,
  }).toEqual(expected);
  tile.click();
  expect(opened).toHaveBeenCalledWith({ action: 'click', item: row, index: 0 });
});
