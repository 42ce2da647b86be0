/*
 * Reads from the address which piece and state to show; `load` then imports that piece and puts
 * its states into signals.
 */
import { Service, signal } from '@angular/core';
import type { GalleryState, GalleryStates } from './state';

/** What the address of this page asks for. */
@Service()
export class ShownState {
  readonly piece: string;
  readonly name: string;
  readonly states = signal<GalleryStates>({});
  readonly state = signal<GalleryState | undefined>(undefined);

  constructor() {
    // '/x/pickers/time' splits into '', 'x', 'pickers' and 'time', so two parts are skipped;
    // missing ones become ''.
    [, , this.piece = '', this.name = ''] = location.pathname.split('/');
  }

  /**
   * `state` stays `undefined` if the piece has no state of that name.
   */
  async load(): Promise<void> {
    const { states } = (await import(`./pieces/${this.piece}.ts`)) as { states: GalleryStates };
    this.states.set(states);
    this.state.set(states[this.name]);
  }
}
