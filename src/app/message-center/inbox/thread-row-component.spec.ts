/*
 * Checks that a row shows the out-of-office badge of a thread that has a message, and drops it for
 * a thread without one.
 */
import { TestBed } from '@angular/core/testing';
import { ThreadRowComponent } from './thread-row-component';

it('marks nobody as away for whoever wrote before them', () => {
  // Both calls of show() use this one component, because only a reused row could keep a stale
  // badge.
  const row = TestBed.createComponent(ThreadRowComponent);
  const show = (chatHeading: string, message?: string) => {
    const thread = { chatroomId: 1, messageType: 0, messageStatus: 1, chatHeading };
    row.componentRef.setInput('thread', { ...thread, oooInfo: message ? { message } : null });
    row.detectChanges();
    const badge = row.nativeElement.querySelector('app-out-of-office-badge');
    return badge?.title;
  };
  row.componentRef.setInput('context', {});
  expect(show('Tom Okafor', 'On leave')).toBe('On leave');
  expect(show('Priya Nair')).toBeUndefined();
});
