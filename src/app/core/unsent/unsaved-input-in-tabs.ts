import { DOCUMENT, Service, inject } from '@angular/core';
import { PlatformInfo } from '../device/platform-info';
import { SharedService } from '../state/shared-service';
import { isVirtualSession } from '../storage/web-storage';
import { UnsavedInput } from './unsaved-input';

/** A tab that the browser has put to sleep answers nothing. */
const answerMs = 3000;
const name = 'unsaved input';

interface Question {
  id: string;
  /** Whose input it is about: another tab may be another user's. */
  user: string;
  /** The pages save first what they can. */
  saves: boolean;
}

interface Answer {
  to: string;
  holdsInput: boolean;
}

/** What the end of a session would cost in the other tabs of its user. */
@Service()
export class UnsavedInputInTabs {
  private readonly platform = inject(PlatformInfo);
  private readonly shared = inject(SharedService);
  private readonly unsaved = inject(UnsavedInput);
  private readonly window = inject(DOCUMENT).defaultView!;

  private channel?: BroadcastChannel;
  private endLock = () => {};

  constructor() {
    // Browsers keep a page for Back and Forward only if it lets go of these.
    this.window.addEventListener('pagehide', () => this.close());
    this.window.addEventListener('pageshow', () => this.open());
  }

  /** Has the pages there save what they can. */
  save(): Promise<unknown> | undefined {
    return this.channel && this.holdInput({ saves: true });
  }

  async holdInput({ saves = false } = {}): Promise<boolean> {
    // Whoever signs out right after the start is quicker than what opens it otherwise.
    this.open();
    const { channel } = this;
    const user = this.user();
    if (!channel || !user) return false;
    const { held = [] } = await navigator.locks.query();
    let awaited = held.filter((lock) => lock.name === name).length - 1;
    if (awaited < 1) return false;

    const question: Question = { id: crypto.randomUUID(), user, saves };
    let isAnyHeld = false;
    let hear = (_message: MessageEvent<Partial<Answer>>) => {};
    await new Promise<void>((resolve) => {
      const limit = setTimeout(resolve, answerMs);
      hear = ({ data }) => {
        if (data.to !== question.id) return;
        isAnyHeld ||= !!data.holdsInput;
        if (--awaited > 0) return;
        clearTimeout(limit);
        resolve();
      };
      channel.addEventListener('message', hear);
      channel.postMessage(question);
    });
    channel.removeEventListener('message', hear);
    return isAnyHeld;
  }

  /** From here on this tab answers the others. */
  open(): void {
    // Browsers have locks only on secure pages. A phone's app is one page, whose session ends at once.
    const { locks } = this.window.navigator as Partial<Navigator>;
    if (!locks || this.channel || this.platform.isNative) return;
    // By its lock, the others know that there is a tab to wait for.
    void locks.request(name, { mode: 'shared' }, () => {
      return new Promise<void>((resolve) => (this.endLock = resolve));
    });
    this.channel = new BroadcastChannel(name);
    this.channel.addEventListener('message', ({ data }: MessageEvent<Partial<Question>>) => {
      if (data.id) void this.answer(data as Question);
    });
  }

  private close(): void {
    this.endLock();
    this.channel?.close();
    this.channel = undefined;
  }

  private async answer({ id, user, saves }: Question): Promise<void> {
    const isOwn = user === this.user();
    if (isOwn && saves) await this.unsaved.save()?.catch(() => undefined);
    const answer: Answer = { to: id, holdsInput: isOwn && this.unsaved.isOnlyHere() };
    this.channel?.postMessage(answer);
  }

  /** A session that a partner or a link opened is its tab's alone. */
  private user(): string | undefined {
    const user = this.shared.userData();
    return user && !isVirtualSession() ? String(user.userId) : undefined;
  }
}
