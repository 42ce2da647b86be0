/*
 * Checks through the drawn button which way a tap takes: out to the page by `buttonClick`, or
 * straight into `newMessageAction`. Each test draws one button with `draw`, then asks `shown` for
 * it whenever something may have changed. The new-chat tests give the user the right to chat only
 * after drawing, so they also cover a button that appears on a page already open. The tests share
 * one `newMessageAction` mock, which `draw` clears first.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { NewChat } from '../../core/inbox/new-chat';
import { PermissionStore } from '../../core/permissions/permission-store';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { ActionButtonComponent, ActionButtonConfig } from './action-button-component';

describe('ActionButtonComponent', () => {
  const newMessageAction = vi.fn();

  async function draw(button: ActionButtonConfig) {
    newMessageAction.mockClear();
    TestBed.configureTestingModule({
      providers: [{ provide: NewChat, useValue: { newMessageAction } }],
    });
    const fixture = TestBed.createComponent(ActionButtonComponent);
    const clicked = vi.fn();
    fixture.componentInstance.buttonClick.subscribe(clicked);
    fixture.componentRef.setInput('button', button);
    // Waits for rendering on each call, so a test sees the effect of what it has just set. Null
    // means that the template holds no button.
    const shown = async (): Promise<HTMLButtonElement | null> => {
      await fixture.whenStable();
      return fixture.nativeElement.querySelector('button');
    };
    return { clicked, shown };
  }

  // Call it after `draw`: injecting builds the test bed, which can't be configured any more from
  // then on.
  function letUserStartChats(): void {
    const config = { [ConfigKeys.enableMsgCenter]: '1' };
    TestBed.inject(SharedService).userData.set({ tenantId: 5, config } as unknown as UserData);
    TestBed.inject(PermissionStore).setPermissions([Privileges.chatWithPatients]);
  }

  it('tells the page of a tap, and shows only where it is permitted', async () => {
    const permitted = await draw({ label: 'Send forms', icon: 'a.png', permission: true });
    (await permitted.shown())!.click();
    expect(permitted.clicked).toHaveBeenCalledOnce();
    expect(newMessageAction).not.toHaveBeenCalled();
    // The second `draw` configures the test bed anew, which needs this reset.
    TestBed.resetTestingModule();
    expect(await (await draw({ label: 'Send forms' })).shown()).toBeNull();
  });

  it('starts chats by itself, for as long as the user may', async () => {
    const { clicked, shown } = await draw({ type: 'new-chat', permission: true });
    // The `permission: true` given above doesn't help here, as a new-chat button replaces it with
    // the user's own right.
    expect(await shown()).toBeNull();

    letUserStartChats();
    const button = (await shown())!;
    expect(button.textContent).toContain('BUTTONS.START_NEW_CHAT');
    button.click();
    expect(newMessageAction).toHaveBeenCalledOnce();
    expect(clicked).not.toHaveBeenCalled();

    TestBed.inject(PermissionStore).setPermissions([]);
    expect(await shown()).toBeNull();
  });

  it('starts chats under the label that its page gives it', async () => {
    const { shown } = await draw({ type: 'new-chat', label: 'Ask the pharmacy' });
    letUserStartChats();
    expect((await shown())?.textContent).toContain('Ask the pharmacy');
  });
});
