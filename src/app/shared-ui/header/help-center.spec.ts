/*
 * Checks that an open help widget doesn't outlive the session, with a stub widget that only
 * records whether it is open. The session may end after the widget has opened or while it is still
 * loading.
 */
import { TestBed } from '@angular/core/testing';
import { HelpWidget } from '../../core/device/help-widget';
import { SharedService } from '../../core/state/shared-service';
import { HelpCenter } from './help-center';

function setUp() {
  const widget = {
    isOpen: false,
    setSettings: vi.fn(),
    setUser: vi.fn(),
    enable: vi.fn(),
    open: () => (widget.isOpen = true),
    close: () => (widget.isOpen = false),
  };
  TestBed.configureTestingModule({
    providers: [{ provide: HelpWidget, useValue: { load: async () => widget } }],
  });
  return { widget, help: TestBed.inject(HelpCenter), shared: TestBed.inject(SharedService) };
}

it('closes the help center when the session ends', async () => {
  const { widget, help, shared } = setUp();
  await help.enableHelpCenter();
  expect(widget.isOpen).toBe(true);
  shared.forgetSession();
  expect(widget.isOpen).toBe(false);
});

it('leaves it closed when the session ended while its script was loading', async () => {
  const { widget, help, shared } = setUp();
  // Not awaited on purpose: the call runs as far as its first `await` and has already noted
  // `endedSessions`. The session then ends before the widget arrives, so the comparison afterwards
  // fails and `open` is never reached.
  const opening = help.enableHelpCenter();
  shared.forgetSession();
  expect(await opening).toBe(false);
  expect(widget.isOpen).toBe(false);
});
