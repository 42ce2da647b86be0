/*
 * Walks through several addresses with a real router and checks when the badge shows its number. A
 * visit to the home page has to silence it until another message arrives.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { SharedService } from '../../core/state/shared-service';
import { UnreadBadge } from './unread-badge';

@Component({ template: '' })
class AnyPage {}

it('counts unread messages until the user has been where they are listed', async () => {
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: '**', component: AnyPage }])],
  });
  const [badge, router, shared] = [UnreadBadge, Router, SharedService].map((type) =>
    TestBed.inject<unknown>(type),
  ) as [UnreadBadge, Router, SharedService];
  const countAt = async (url: string) => {
    await router.navigateByUrl(url);
    // Runs the effect in `UnreadBadge` that sets `hideMessageCount` on a page with messages. That
    // flag is why the count is still 0 back at `/form-center`.
    TestBed.tick();
    return badge.count();
  };
  const newMessage = () => {
    shared.messageCount.set(4);
    shared.hideMessageCount.set(false);
  };

  newMessage();
  expect(await countAt('/form-center')).toBe(4);
  expect(await countAt('/home?from=menu')).toBe(0);
  expect(await countAt('/form-center')).toBe(0);
  newMessage();
  expect(await countAt('/form-center')).toBe(4);
});
