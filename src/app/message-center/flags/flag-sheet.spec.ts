/*
 * Runs the flag sheet against a faked action sheet and a faked HTTP backend. The fake sheet
 * answers with the offered button whose text equals the given one, so a test picks a choice by its
 * translation key. The outcome is then read from the request body, the returned flag and the
 * message shown.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { CommonService } from '../../core/ui/common-service';
import { FlagRequest, FlagSheet } from './flag-sheet';

/**
 * Shared by the tests and not reset between them, so read only its last call.
 */
const showMessage = vi.fn();

/** A sheet on which the user taps this button, or cancels when it is not offered. */
function sheetWithTap(text: string): FlagSheet {
  const create = async ({ buttons }: { buttons: { text: string }[] }) => ({
    present: vi.fn(),
    // The button itself stands in for the dismissal result, as its `data.level` lies where the
    // sheet's code looks for it. A text that is not offered gives `{}` and so no level.
    onWillDismiss: async () => buttons.find((button) => button.text === text) ?? {},
  });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: ActionSheetController, useValue: { create } },
      { provide: CommonService, useValue: { showMessage } },
    ],
  });
  return TestBed.inject(FlagSheet);
}

const thread: FlagRequest = { flagApiType: 'thread', message: { chatroomId: 7, id: 1 } };
const flagged: FlagRequest = {
  flagApiType: 'msg',
  message: { chatroomId: 7, id: 9, msg_flag: '2' },
};

it.each([
  [thread, 'OPTIONS.HIGH', { type: 'thread', flag_type_id: 3 }, 1, 3, /_FLAGGED_CHATROOM$/],
  [
    flagged,
    'OPTIONS.CLEAR_FLAG',
    { type: 'msg', flag_type_id: 0, msg_id: 9 },
    1,
    0,
    /CLEARED_MESS/,
  ],
  [thread, 'OPTIONS.LOW', { type: 'thread', flag_type_id: 1 }, 0, undefined, /FAILED_FLAGGED_CHAT/],
])('for %j, %s sends %j; status %s yields %s', async (request, tap, body, status, flag, told) => {
  const chosen = sheetWithTap(tap).chooseFlag(request);
  // The request leaves only after the sheet's promises have settled; `expectOne` throws until
  // then, and `waitFor` tries again.
  const call = await vi.waitFor(() => TestBed.inject(HttpTestingController).expectOne(() => true));
  expect(call.request.body).toEqual({ chatroom_id: 7, ...body });
  call.flush({ status });
  expect(await chosen).toBe(flag);
  expect(showMessage.mock.lastCall?.[0]).toMatch(told);
});

it('offers to clear no flag that is not there', async () => {
  expect(await sheetWithTap('OPTIONS.CLEAR_FLAG').chooseFlag(thread)).toBeUndefined();
});

// The first call marks the sheet as open before it awaits anything, so the second finds it open
// and yields nothing.
it('opens one sheet for a double tap, and takes "medium" for the normal priority', async () => {
  const sheet = sheetWithTap('OPTIONS.MEDIUM');
  expect(await Promise.all([sheet.choosePriority(), sheet.choosePriority()])).toEqual([
    2,
    undefined,
  ]);
});
