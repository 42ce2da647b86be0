/*
 * Runs the directive inside a real `*ngFor` and checks that a row survives the replacement of its
 * record, and that a missing name or field is reported as an error.
 */
import { NgFor } from '@angular/common';
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ListIdentityDirective } from './list-identity-directive';

@Component({
  imports: [ListIdentityDirective, NgFor],
  template: `
    <!-- eslint-disable-next-line @angular-eslint/template/prefer-control-flow -->
    <p *ngFor="let row of rows(); trackByIdentifier: name()">{{ row.text }}</p>
  `,
})
class ListPage {
  readonly rows = signal([{ id: 1, text: 'a' }]);
  readonly name = signal<string | undefined>('id');
}

describe('ListIdentityDirective', () => {
  it('keeps the row of an item that a newer copy replaces', () => {
    const fixture = TestBed.createComponent(ListPage);
    fixture.detectChanges();
    const row = fixture.nativeElement.querySelector('p');
    fixture.componentInstance.rows.set([{ id: 1, text: 'b' }]);
    fixture.detectChanges();
    // `toBe` asks for the very same DOM element. Tracked by object, the new record would have got
    // a new one.
    expect(fixture.nativeElement.querySelector('p')).toBe(row);
    expect(row.textContent).toBe('b');
  });

  // The rows have only `id` and `text`, so `key` yields undefined. Both errors surface in change
  // detection, when `*ngFor` asks for the identity of its items.
  it.each([
    [undefined, 'Property name not defined'],
    ['key', 'Property key is undefined'],
  ])('refuses to match items by %s', (name, message) => {
    const fixture = TestBed.createComponent(ListPage);
    fixture.componentInstance.name.set(name);
    expect(() => fixture.detectChanges()).toThrow(message);
  });
});
