/*
 * Checks which chips appear for a list of tags, which of them can be removed, and what the user
 * and the host learn of a removal. `show` replaces the services around the component but keeps the
 * real `TagRemoval`, so the second table covers the whole way from the call to the message.
 */
import { TestBed } from '@angular/core/testing';
import { Observable, of, throwError } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { HttpService } from '../../core/http/http-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { ChatTag } from './chat-tag';
import { TagsComponent } from './tags-component';

const onThread = (id: number): ChatTag => ({ id, name: `T${id}`, type: 'thread' });
const onMessage = (id: number): ChatTag => ({ id, name: `M${id}`, type: 'message' });

/**
 * Failure messages and toasts go into the one list `toasts`, so a case can also prove that nothing
 * was said.
 */
async function show(inputs: object, reply: Observable<unknown> = of({}), hasAdmissions = false) {
  const toasts: string[] = [];
  const common = {
    showMessage: (message: string) => toasts.push(message),
    showToast: ({ message }: { message: string }) => toasts.push(message),
  };
  // The question is answered with yes, so each removal reaches `doPost`, which gives the prepared
  // reply whatever is sent.
  TestBed.configureTestingModule({
    providers: [
      { provide: ActivityService, useValue: { trackActivity: vi.fn() } },
      { provide: CommonService, useValue: common },
      { provide: HttpService, useValue: { doPost: () => reply } },
      { provide: Questions, useValue: { ask: async () => true } },
      { provide: TenantSettings, useValue: { isMultiAdmissionsEnabled: hasAdmissions } },
    ],
  });
  const fixture = TestBed.createComponent(TagsComponent);
  Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
  await fixture.whenStable();
  return { host: fixture.nativeElement as HTMLElement, tags: fixture.componentInstance, toasts };
}

/**
 * Room for more tags than any case has, so none is hidden.
 */
const all = { maxAllowedTags: 9 };

// "×" marks a chip with a remove button. In the first case one tag fits and two are left, hence
// "+2". In the fourth, the thread tag and the message tag with id 1 both stay, and only the
// repeated message tag is dropped.
it.each([
  [{ tags: [onThread(1), onThread(2), onMessage(3)] }, 'T1× +2'],
  [{ tags: [onThread(1)], maxAllowedTags: 0 }, 'BUTTONS.TAGS'],
  [{ tags: null, maxAllowedTags: 0 }, ''],
  [{ ...all, tags: [onThread(1), onMessage(1), onMessage(1), onMessage(2)] }, 'T1× M1 M2'],
  [{ ...all, tags: [onThread(1), onMessage(2)], isThread: false }, 'T1 M2×'],
  [{ tags: [{ id: 1, name: 'old', threadLevel: true }] }, 'old×'],
  [{ tags: [{ ...onThread(1), meta: '"{\\"enableIntegration\\":true}"' }] }, 'T1'],
  [{ tags: [onThread(1)], hideDelete: true }, 'T1'],
])('shows %j as "%s"', async (inputs, expected) => {
  const { host } = await show(inputs);
  // `querySelector` looks at descendants only, so the button of the sheet, itself a child of the
  // host, gets no "×".
  const shown = [...host.children].map(
    (child) => child.textContent.trim() + (child.querySelector('button') ? '×' : ''),
  );
  expect(shown.join(' ')).toBe(expected);
});

const invalid = throwError(() => ({
  status: { code: 422 },
  data: { errors: [{ message: 'It is signed.' }] },
}));

// The columns are the reply, whether multiple admissions are enabled, the messages shown and the
// ids emitted. An error that is a plain text adds no message of its own.
it.each([
  [of({ success: true }), false, ['MESSAGES.TAGS_REMOVED_SUCCESSFULLY'], [1]],
  [of({ success: false }), false, ['ERROR_MESSAGES.SOMETHING_WENT_WRONG'], []],
  [of({ success: false }), true, ['VALIDATION_MESSAGES.NO_ACCESS_TO_ADMISSION'], []],
  [invalid, false, ['It is signed.'], []],
  [invalid, true, ['VALIDATION_MESSAGES.NO_ACCESS_TO_ADMISSION'], []],
  [throwError(() => 'shown by the interceptor'), false, [], []],
])('tells the outcome of removal %#', async (reply, hasAdmissions, told, expected) => {
  const { tags, toasts } = await show({}, reply, hasAdmissions);
  const removed: unknown[] = [];
  tags.removeMessageTags.subscribe((id) => removed.push(id));
  // Called directly, without a chip, so `canRemove` plays no part here.
  await tags.removeTagsFromMessage({ ...onThread(1), enableIntegration: false });
  expect(toasts).toEqual(told);
  expect(removed).toEqual(expected);
});
