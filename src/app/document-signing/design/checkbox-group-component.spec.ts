/*
 * Checks what saving does for a checkbox that may join a group, with one group and with several.
 * The component runs with its real template, while its services are replaced by stubs.
 */
import { TestBed } from '@angular/core/testing';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { CheckboxGroupComponent } from './checkbox-group-component';

// The last column holds the group names that close should receive; an empty one means that the
// dialog stays open.
it.each([
  ['takes the only group', ['A'], ['A']],
  ['asks for one of several', ['A', 'B'], []],
])('a checkbox that joins a group %s', async (_, groupNames, joined) => {
  const close = vi.fn();
  const show = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: Failures, useValue: { show } },
      { provide: Modals, useValue: { close } },
      { provide: TextService, useValue: { translate: (key: string) => key } },
    ],
  });
  const fixture = TestBed.createComponent(CheckboxGroupComponent);
  fixture.componentRef.setInput('firstView', 'addToExisting');
  fixture.componentRef.setInput('groupNames', groupNames);
  // The inputs must be rendered before the buttons can be found.
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  page.querySelector<HTMLElement>('#radio-button-yes')?.click();
  page.querySelector<HTMLElement>('#save')?.click();
  expect(close.mock.calls.map(([choice]) => choice.groupName)).toEqual(joined);
  // Closing and complaining exclude each other, so one failure is due exactly when nothing was
  // joined.
  expect(show).toHaveBeenCalledTimes(joined.length ? 0 : 1);
});
