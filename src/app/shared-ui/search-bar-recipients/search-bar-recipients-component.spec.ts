/*
 * Drives the search bar through its rendered page and compares, in one list at the end, everything
 * it has asked for. The order of the steps matters, because each starts from the text that the one
 * before has left.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { RecipientSearch, SearchBarRecipientsComponent } from './search-bar-recipients-component';

it('asks for a search, a new start or a new patient, and starts anew when it is told to', async () => {
  const events = new Subject<unknown>();
  const fixture = TestBed.createComponent(SearchBarRecipientsComponent);
  const inputs = { searchValue: 'ann', addPatient: true, tabActive: true, events };
  // Set before the first rendering, because `events` and `tabActive` are read once, in `ngOnInit`.
  Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
  const asked: RecipientSearch[] = [];
  fixture.componentInstance.searchAction.subscribe((action) => asked.push(action));
  await fixture.whenStable();

  const page = fixture.nativeElement as HTMLElement;
  const field = page.querySelector('input')!;
  const tap = async (id: string): Promise<void> => {
    page.querySelector<HTMLElement>(`#${id}`)!.click();
    await fixture.whenStable();
  };
  const pressEnter = () =>
    field.dispatchEvent(new KeyboardEvent('keydown', { keyCode: AppConstants.enterKeyCode }));
  pressEnter();
  await tap('staffroles-search');
  field.value = ' ';
  // Setting `value` from a script fires no event, so the component would keep "ann".
  field.dispatchEvent(new Event('input'));
  await tap('staffroles-search');
  await tap('refresh-btn');
  expect(field.value).toBe('');
  // After the reset the text is empty, and neither this tap nor Enter adds an entry.
  await tap('staffroles-search');
  pressEnter();
  await tap('add-patient-btn');
  events.next('anything');
  expect(asked).toEqual([
    { do: 'search', value: 'ann' },
    { do: 'search', value: 'ann' },
    { do: 'search', value: ' ' },
    { do: 'reset', value: '' },
    { do: 'add', value: '' },
    { do: 'reset', value: '' },
  ]);
});
