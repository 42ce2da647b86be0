/*
 * Checks that a viewer still loading when the user moves to another page is not presented there.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { OverlayKit } from '../../core/ui/overlay-kit';
import { Viewers } from './viewers';

it('opens no viewer over the next page, though its code comes late', async () => {
  const present = vi.fn();
  // A real element, because styles are set on the modal.
  const modal = Object.assign(document.createElement('div'), { present });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      { provide: OverlayKit, useValue: { modal: () => Promise.resolve(modal) } },
    ],
  });
  const shown = TestBed.inject(Viewers).presentMap([]);
  // Not awaited, so that the move begins while the viewer is still being opened.
  void TestBed.inject(Router).navigateByUrl('/inbox');
  await shown;
  expect(present).not.toHaveBeenCalled();
});
