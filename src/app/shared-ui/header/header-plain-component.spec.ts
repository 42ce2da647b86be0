/*
 * Renders the plain header with several sets of inputs and checks which buttons it draws, by their
 * ids. Every button found is then clicked, and each click has to emit `close` once, while the
 * title is reported as a page access a single time.
 */
import { TestBed } from '@angular/core/testing';
import { ActivityService } from '../../core/activity/activity-service';
import { HeaderPlainComponent } from './header-plain-component';

it.each([
  [{}, ['back']],
  [{ type: 'rightCloseIcon' }, ['close']],
  [{ type: 'rightCloseIcon', showButton: false }, []],
  [{ type: '' }, []],
])('lets the user leave by the button of %o', async (inputs, expected) => {
  const pageAccess = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: ActivityService, useValue: { pageAccess } }],
  });
  const fixture = TestBed.createComponent(HeaderPlainComponent);
  const left = vi.fn();
  fixture.componentInstance.close.subscribe(left);
  // All inputs are set before the first rendering, because `ngOnInit` reads `headerTitle` once and
  // would otherwise report an empty title.
  Object.entries({ headerTitle: 'Sites', ...inputs }).forEach(([name, value]) =>
    fixture.componentRef.setInput(name, value),
  );
  await fixture.whenStable();
  const buttons: HTMLElement[] = [...fixture.nativeElement.querySelectorAll('button')];
  expect(buttons.map(({ id }) => id)).toEqual(expected);
  buttons.forEach((button) => button.click());
  expect(left).toHaveBeenCalledTimes(expected.length);
  expect(pageAccess).toHaveBeenCalledExactlyOnceWith('Sites');
});
