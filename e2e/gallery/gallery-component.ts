/*
 * Draws one state of a piece, or links to the piece's states when the address names none.
 * ShownState decides which: without a state the template lists the names, and with one the
 * constructor hands it to draw after the first render. Draw creates the component inside the
 * page's content, sets its inputs, then subscribes to its outputs. The result is put on globalThis
 * as gallery, where a test reads events and calls set.
 */
import {
  Component,
  ComponentRef,
  ViewContainerRef,
  afterNextRender,
  inject,
  reflectComponentType,
  viewChild,
} from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonContent } from '@ionic/angular/ion-content';
import { ShownState } from './shown-state';
import type { GalleryState } from './state';

/** One state of one piece, or a list of the piece's states. */
@Component({
  selector: 'app-root',
  imports: [IonApp, IonContent],
  template: `
    <ion-app>
      <ion-content>
        @if (!shown.state()) {
          <ul>
            @for (name of names; track name) {
              <li>
                <a href="/gallery/{{ shown.piece }}/{{ name }}">{{ name }}</a>
              </li>
            }
          </ul>
        }
        <ng-container #place />
      </ion-content>
    </ion-app>
  `,
})
export class GalleryComponent {
  protected readonly shown = inject(ShownState);
  protected readonly names = Object.keys(this.shown.states());
  private readonly place = viewChild.required('place', { read: ViewContainerRef });

  constructor() {
    // The place query has no result until the view exists, so drawing waits for the first render.
    // The callback runs once: a state that changed later would not be drawn.
    afterNextRender(() => {
      const state = this.shown.state();
      if (state) this.draw(state);
    });
  }

  private draw({ component, inputs = {} }: GalleryState): void {
    const piece = this.place().createComponent(component);
    const set = (values: Record<string, unknown>): void =>
      Object.entries(values).forEach(([name, value]) => piece.setInput(name, value));
    // Inputs go in before the first change detection of the piece, so its required inputs have
    // values by the time its template reads them.
    set(inputs);
    Object.assign(globalThis, { gallery: { set, events: recordEvents(piece) } });
  }
}

/** All that the piece emits, oldest first, as [output, value]. */
function recordEvents(piece: ComponentRef<unknown>): [string, unknown][] {
  const events: [string, unknown][] = [];
  for (const { propName, templateName } of reflectComponentType(piece.componentType)!.outputs) {
    // An output with an alias has two names: propName finds the field on the instance,
    // templateName is what a parent's template would bind and what the events show.
    const output = (piece.instance as Record<string, Emitter>)[propName];
    output?.subscribe((value) => events.push([templateName, value]));
  }
  // The array is handed out while still empty and the subscriptions keep pushing to it, so a test
  // must read it again after each action.
  return events;
}

interface Emitter {
  subscribe(take: (value: unknown) => void): unknown;
}
