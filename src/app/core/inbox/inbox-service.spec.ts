import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { InboxService } from './inbox-service';

describe('InboxService', () => {
  let inbox: InboxService;
  let shared: SharedService;
  let http: HttpTestingController;
  let events: Record<string, Subject<unknown[]>>;
  const emitEvent = vi.fn();

  const request = (endpoint: string) => http.expectOne(({ url }) => url.endsWith(endpoint));

  beforeEach(() => {
    emitEvent.mockClear();
    events = {};
    const subscribeEvent = (name: string) => (events[name] = new Subject());
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        { provide: SocketService, useValue: { emitEvent, subscribeEvent } },
      ],
    });
    inbox = TestBed.inject(InboxService);
    shared = TestBed.inject(SharedService);
    http = TestBed.inject(HttpTestingController);
    shared.userData.set({ userId: 34, displayName: 'Ann Lee' } as UserData);
  });
  afterEach(() => localStorage.clear());

  it('counts messages and forms, whatever the server leaves out', () => {
    const updates = vi.fn();
    shared.messageFormCountUpdated.subscribe(updates);
    inbox.getMessageFormCounts();
    const counts = request('get-user-inbox-counts.php');
    expect(counts.request.params.get('type')).toBe('messages,forms');
    counts.flush({ messages: '3', forms: { pending: '2', draft: 1 } });
    expect(shared.messageCount()).toBe(3);
    expect(shared.formIndividualCounts()).toEqual({
      pending: 2,
      completed: 0,
      archived: 0,
      draft: 1,
    });
    expect(shared.formCount()).toBe(3);
    expect(updates).toHaveBeenCalledWith({ countType: 'messages,forms', isPolling: false });

    inbox.getMessageFormCounts('forms', true);
    request('get-user-inbox-counts.php').flush({ forms: { pending: 9 } });
    expect(shared.messageCount()).toBe(3);
    expect(shared.formCount()).toBe(9);
  });

  it('shows the newest counts, whichever answer comes last', () => {
    inbox.getMessageFormCounts('messages', true);
    inbox.getMessageFormCounts('messages', true);
    const [older, newer] = http.match(({ url }) => url.endsWith('get-user-inbox-counts.php'));
    newer.flush({ messages: 2 });
    older.flush({ messages: 1, forms: { pending: 4 } });
    expect([shared.messageCount(), shared.formCount()]).toEqual([2, 4]);
  });

  it('tells the next user nothing of counts that failed for the last one', () => {
    inbox.getMessageFormCounts();
    request('get-user-inbox-counts.php').flush(null, { status: 500, statusText: 'Error' });
    expect(inbox.haveCountsFailed()).toBe(true);
    shared.forgetSession();
    expect(inbox.haveCountsFailed()).toBe(false);
  });

  it('brings the inbox up to date and reports its messages as delivered', () => {
    localStorage.setItem('selectedSites', '[7,9]');
    inbox.updateDeliveryMessages();
    const list = request('/v5/message-inbox-list.php');
    expect(list.request.body).toMatchObject({ page: 1, filter: { siteIds: [7, 9] } });
    list.flush({ data: { messages: [{ chatroomId: 1 }], totalUnreadMessagesCount: -1 } });
    expect(shared.messageList()).toEqual([{ chatroomId: 1 }]);
    expect(shared.messageUnreadCount()).toBe(0);
    expect(request('get-undelivered-msg-and-update.php').request.body).toMatchObject({
      user_id: 34,
      chatroom_id: [],
      action: 'all',
    });
  });

  it('keeps the inbox that it has when the server fails', () => {
    shared.messageList.set([{ chatroomId: 1 }]);
    inbox.updateDeliveryMessages();
    request('/v5/message-inbox-list.php').flush(null, { status: 500, statusText: 'Error' });
    expect(shared.messageList()).toHaveLength(1);
  });

  it('acknowledges each message and counts again', () => {
    inbox.enableMessageSocket();
    events['messagePolling'].next([{ args: { pdgUpdate: true, chatroomId: 1 } }]);
    expect(emitEvent).not.toHaveBeenCalled();

    events['messagePolling'].next([{ args: { chatroomId: 12, messageId: 99, type: 'text' } }]);
    expect(emitEvent).toHaveBeenCalledExactlyOnceWith('messagePollingAck', {
      userid: 34,
      displayName: 'Ann Lee',
      chatroomId: 12,
      messageId: 99,
      type: 'text',
      uniqueDeviceId: '',
    });
    expect(request('get-user-inbox-counts.php').request.params.get('type')).toBe('messages');
  });
});
