/*
 * Follows a draft from write() to the places that ask for it later: the holder for lost
 * memberships, the store that survives a reload, and the checks for unsaved input. Each test uses
 * a room id of its own and signs in a user first, because drafts are kept under the user's id.
 */
import { TestBed } from '@angular/core/testing';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { LostMembership } from '../../core/inbox/lost-membership';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { readKeptDraft } from '../../core/unsent/drafts';
import { SessionLosses } from '../../core/unsent/session-losses';
import { UnsavedInput } from '../../core/unsent/unsaved-input';
import { mentionChip } from './composer-markup';
import { RoomDrafts } from './room-drafts';

// The browser's store outlasts the TestBed, so kept drafts would reach the next test.
afterEach(() => localStorage.clear());

it('gives back who was mentioned to somebody who has been taken out of the chat', () => {
  TestBed.inject(SharedService).userData.set({ userId: 34 } as UserData);
  const ruth = mentionChip({ userId: 36, displayName: 'Ruth Varga' }).outerHTML;
  TestBed.inject(RoomDrafts)
    .of(1)
    .write({ message: `<div>It beeps</div>Ask ${ruth} today` });
  // The constructor of RoomDrafts adds this holder, so the service has to be injected before.
  // unsentIn(1) looks at the room and the visit draft, and leaves out the visit's as it is empty.
  const [holder] = TestBed.inject(LostMembership).holders;
  expect(holder.unsentIn(1)).toMatchObject([{ text: 'It beeps\nAsk Ruth Varga today' }]);
});

it('is lost in the end of a session, though it is kept for a reload', () => {
  TestBed.inject(SharedService).userData.set({ userId: 34 } as UserData);
  TestBed.inject(RoomDrafts).of(2).write({ message: 'Dear Maria' });
  expect(localStorage.getItem('drafts')).toContain('Dear Maria');
  // Sign-out goes by hasContent() alone, so a text that is in the store still counts as input.
  expect(TestBed.inject(UnsavedInput).holdsInput(null)).toBe(true);
});

it('keeps a priority that was chosen first, which alone is no message to lose', () => {
  TestBed.inject(SharedService).userData.set({ userId: 34 } as UserData);
  TestBed.inject(RoomDrafts).of(3).write({ message: '<br>', priority: MessagePriority.HIGH });
  // "<br>" is blank and is kept as ''. The entry itself stays because its priority isn't NORMAL;
  // with both at their defaults it would be dropped.
  expect(readKeptDraft(34, 'room 3')).toEqual({ message: '', priority: MessagePriority.HIGH });
  expect(TestBed.inject(SessionLosses).inThisTab().hasLostInput).toBe(false);
});
