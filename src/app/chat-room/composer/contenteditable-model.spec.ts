/*
 * Checks, through a small host component in markup mode, that the directive tells an outdated
 * element from one that was typed in.
 */
import { Component, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ContenteditableModel } from './contenteditable-model';

@Component({
  imports: [ContenteditableModel],
  template: '<div [contenteditableHtml]="true" [contenteditableModel]="\'Dear Maria\'"></div>',
})
class Box {
  readonly directive = viewChild.required(ContenteditableModel);
}

it('lets no key that types nothing undo a text that is yet to be drawn', () => {
  const fixture = TestBed.createComponent(Box);
  fixture.detectChanges();
  const model = fixture.componentInstance.directive().contenteditableModel;
  const box = (fixture.nativeElement as HTMLElement).firstElementChild!;
  model.set('Dear Maria, good morning');
  // The effect has not drawn the new value yet, so the element still equals known and emit()
  // returns before it touches the model.
  box.dispatchEvent(new Event('keyup'));
  expect(model()).toBe('Dear Maria, good morning');

  // Runs the effect, which brings element and known up to date; the appended "!" then differs from
  // known and is emitted.
  TestBed.tick();
  box.append('!');
  box.dispatchEvent(new Event('input'));
  expect(model()).toBe('Dear Maria, good morning!');
});
