/*
 * Renders the select with four options, taps the listed selectors in order and compares the names
 * marked in the answer with the expected ones. The modal's `close` is a mock, so the answer is
 * read from its last call.
 */
import { TestBed } from '@angular/core/testing';
import { ActivityService } from '../../core/activity/activity-service';
import { Modals } from '../../core/ui/modals';
import { AdvancedSelectComponent } from './advanced-select-component';

const several = { buttons: { selectAll: true, clearAll: true, done: true } };
const one = { singleSelect: true };
const names = ['Alpha', 'Beta', 'Gamma', 'Hidden'];

it.each([
  ['all, hidden ones too', several, ['footer button', '.main'], names],
  ['none', several, ['footer button', 'footer button + button', '.main'], []],
  ['a ticked one more', several, ['label + label input', '.main'], ['Alpha', 'Beta']],
  ['the one that was ticked', one, ['label + label input'], ['Beta']],
  ['nothing after the choice was unticked', one, ['label input'], []],
  ['the one row that was tapped', { ...one, hideCheckbox: true }, ['.row + .row'], ['Beta']],
  ['no answer after leaving', several, ['label + label input', '#back'], undefined],
  ['no answer without options', { ...several, options: [] }, ['.main'], undefined],
])('answers with %s', async (_, inputs, taps, expected) => {
  const dismiss = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: ActivityService, useValue: { pageAccess: vi.fn() } },
      { provide: Modals, useValue: { close: dismiss } },
    ],
  });
  const fixture = TestBed.createComponent(AdvancedSelectComponent);
  // Alpha comes ticked and Hidden is not shown, which is why "all" must still name it and a tick
  // on Beta gives Alpha and Beta.
  const options = names.map((name, id) => ({ id, name, selected: id === 0, isHide: id === 3 }));
  // `inputs` is spread last, so the row with `options: []` replaces the four.
  Object.entries({ options, ...inputs }).forEach(([name, value]) =>
    fixture.componentRef.setInput(name, value),
  );
  await fixture.whenStable();
  for (const selector of taps) {
    (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>(selector)!.click();
    await fixture.whenStable();
  }
  const answer = dismiss.mock.lastCall?.[0] as { selectedData: typeof options } | undefined;
  // Stays undefined when the modal closed without data, which differs from an empty list: there
  // the user did answer, with nothing marked.
  const chosen = answer?.selectedData.filter(({ selected }) => selected);
  expect(chosen?.map(({ name }) => name)).toEqual(expected);
  expect(dismiss).toHaveBeenCalledOnce();
});
