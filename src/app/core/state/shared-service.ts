import { Service, WritableSignal, computed, inject, signal } from '@angular/core';
import { BehaviorSubject, Subject } from 'rxjs';
import { CountryRow } from '../constants/country-list';
import type { InAppBrowserPage } from '../device/in-app-browser';
import { BusyOverlay } from './busy-overlay';
import { DateRange, readStoredDateFilter } from './date-filter';
import { PartnerContext } from './partner-context';
import {
  AppLessHomeNext,
  ChatMembersChange,
  DocumentCounts,
  FormCounts,
  MessageFormCountChange,
  MessageListChange,
  SsoReturn,
} from './shared-events';
import { UserData } from './user-data';

/**
 * What pages and services share while the app runs: state as signals, announcements as subjects.
 * It does nothing with them, so that everything may depend on it and it depends on nothing.
 */
@Service()
export class SharedService {
  private readonly busy = inject(BusyOverlay);
  private readonly sessionResets: (() => void)[] = [];
  /** How many sessions have ended on this page: what was begun in one can tell that it is over. */
  endedSessions = 0;

  // Session and user
  readonly userData = this.ofSession<UserData | undefined>(undefined);
  /** A link has named the user, who has yet to prove who they are: the session has not begun. */
  readonly isAwaitingCheck = this.ofSession(false);
  /** Privilege names of the signed-in user; ask `PermissionService` rather than reading them. */
  readonly userPermissions = signal<readonly string[]>([]);
  /** Signed in from data stored on the device, without a server. */
  readonly offlineLogin = this.ofSession(false);
  /** The user record of a session that a partner system launched. */
  readonly harbrookUserData = signal<UserData | undefined>(undefined);
  /** What the partner system asked for when it launched the app. */
  readonly automaticLinkedItems = signal<PartnerContext | undefined>(undefined);
  /** The id by which the socket server knows this client; uploads and form ids carry it. */
  readonly socketClientId = this.ofSession<string | undefined>(undefined);
  readonly vidyoToken = this.ofSession<string | undefined>(undefined);
  /** A link that arrived while nobody was signed in; the sign-in opens it. */
  readonly setRouterLink = signal('');

  // Device
  /** Browser notifications are allowed. */
  readonly isPermissionGranted = signal(false);
  readonly vcLatitude = signal<number | undefined>(undefined);
  readonly vcLongitude = signal<number | undefined>(undefined);

  // Screen
  // The busy overlay, to be read; `BusyOverlay` raises and lowers it.
  readonly isLoading = this.busy.isBusy;
  readonly loaderMessage = this.busy.message;
  readonly harbrookLoader = this.busy.isStartingForPartner;
  readonly disableSideMenu = signal(false);
  readonly isSwipeGestureEnabled = signal(true);
  /** What requests threw of which the user has not been told, with the words for it. */
  readonly untoldFailures = new Map<string, string>();
  /** A change may have been made of which no answer has told. */
  readonly isAnswerLost = this.ofSession(false);
  readonly hideMessageCount = this.ofSession(true);
  readonly branchSwitched = this.ofSession(false);
  /** The page that is open over the app in a browser view of its own. */
  readonly browser = signal<InAppBrowserPage | undefined>(undefined);
  readonly videoCall = signal(false);
  readonly isIOSVideoCallConnected = signal(false);
  readonly patientLabel = signal('');
  readonly caregiverLabel = signal('');

  // Counters; a count is unset until it was fetched
  readonly messageCount = this.ofSession<number | undefined>(undefined);
  readonly formIndividualCounts = this.ofSession<FormCounts | undefined>(undefined);
  readonly formCount = computed(() => {
    const counts = this.formIndividualCounts();
    return counts && counts.pending + counts.completed + counts.archived + counts.draft;
  });
  readonly documentCount = this.ofSession<DocumentCounts | undefined>(undefined);
  readonly roomID = this.ofSession<number | undefined>(undefined);

  // Filters that lists share
  readonly selectedDateOptions = signal(readStoredDateFilter().option);
  readonly selectedDateRange = signal<DateRange | null>(readStoredDateFilter().range);
  readonly disableSiteFilter = this.ofSession(false);
  readonly tempPatientSiteId = this.ofSession<readonly number[]>([0]);

  // What one page hands to the next
  readonly selectedCountry = this.ofSession<CountryRow | undefined>(undefined);
  /** The document that a verified link is for. */
  readonly applessDocumentId = this.ofSession<number | string | undefined>(undefined);
  /** The lifetime setting of the link that opened this session. */
  readonly magiclinkTokenExpiry = this.ofSession<number | undefined>(undefined);

  // Announcements
  readonly messageListUpdated = new Subject<MessageListChange>();
  /** Tenant settings or privileges changed: read them again. */
  readonly configValuesUpdated = new Subject<null>();
  readonly messageFormCountUpdated = new Subject<MessageFormCountChange>();
  readonly documentCountUpdated = new Subject<number>();
  readonly documentPollingEvent = new Subject<unknown[]>();
  readonly chatroomUserCountUpdated = new Subject<{ chatRoomId: number }>();
  readonly chatUsersListUpdated = new Subject<ChatMembersChange>();
  readonly messageDeleteRestore = new Subject<unknown[]>();
  /** The user was notified of something new: the state of its deep link. */
  readonly notifiedOf = new Subject<string>();
  /** What a page shows may have changed, though nothing has told of it. */
  readonly outdated = new Subject<void>();
  /** True when the app goes to the background, false when it comes back with time left. */
  readonly appMinimized = new Subject<boolean>();
  readonly ssoLoginValueGet = new Subject<Partial<SsoReturn>>();
  readonly emojiValueGet = new Subject<unknown>();
  readonly videoInappResponse = new Subject<string>();
  readonly appLessHomeNext = new BehaviorSubject<AppLessHomeNext | null>(null);

  /** The next user on this page must see nothing of the last one. */
  forgetSession(): void {
    this.endedSessions++;
    this.busy.sessionEnded();
    this.untoldFailures.clear();
    this.sessionResets.forEach((reset) => reset());
    this.appLessHomeNext.next(null);
  }

  /** State that belongs to one user's session. For services only, because it is held for good. */
  ofSession<T>(initial: T): WritableSignal<T> {
    const state = signal(initial);
    this.onSessionEnd(() => state.set(initial));
    return state;
  }

  /** For what a service holds for a session and is no signal: a cache, an object URL, a file. */
  onSessionEnd(release: () => void): void {
    this.sessionResets.push(release);
  }
}
